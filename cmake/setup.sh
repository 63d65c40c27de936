# Sourced by ./test and ./benchmark: installs what this machine lacks.
packages="cmake ninja-build g++ clang-format git mold ccache python3
  qt6-base-dev libgl-dev libharfbuzz-dev libfribidi-dev libpolyclipping-dev nlohmann-json3-dev libkissfft-dev
  libavformat-dev libswscale-dev libswresample-dev libpulse-dev libsqlite3-dev libicu-dev
  libgtest-dev libgmock-dev libbenchmark-dev
  fonts-inter fonts-dejavu-core fonts-freefont-ttf fonts-wqy-microhei fonts-noto-color-emoji
  fonts-lohit-telu fonts-lohit-knda fonts-sil-padauk fonts-khmeros fonts-ipafont-gothic"

missing=()
for package in $packages; do
  [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing ${missing[*]}"
  apt="env DEBIAN_FRONTEND=noninteractive apt-get -qq -y -o DPkg::Lock::Timeout=600"
  [ "$(id -u)" = 0 ] || apt="sudo $apt"
  $apt update
  $apt install --no-install-recommends "${missing[@]}" >/dev/null
fi
unset packages package missing apt
