# Sourced by ./test and ./benchmark: installs what this machine lacks.
packages="cmake ninja-build g++ clang-format git mold ccache qt6-base-dev libgl-dev libharfbuzz-dev libfribidi-dev libpolyclipping-dev
  nlohmann-json3-dev libkissfft-dev libgtest-dev libgmock-dev libbenchmark-dev
  fonts-inter fonts-dejavu-core fonts-freefont-ttf fonts-wqy-microhei fonts-noto-color-emoji"

missing=()
for package in $packages; do
  [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing ${missing[*]}"
  as_root=
  [ "$(id -u)" = 0 ] || as_root=sudo
  $as_root apt-get update -qq
  DEBIAN_FRONTEND=noninteractive $as_root apt-get install -qq -y --no-install-recommends "${missing[@]}" >/dev/null
fi
unset packages package missing as_root
