# Sourced by the scripts that build. Formatters, compiler caches and faster linkers are used where they are, and nobody
# has to have them.
appPackages=(
  cmake ninja-build g++
  qt6-base-dev libgl-dev libharfbuzz-dev libfribidi-dev libpolyclipping-dev libicu-dev nlohmann-json3-dev libkissfft-dev
  libavformat-dev libswscale-dev libswresample-dev libpulse-dev libsqlite3-dev
  fonts-inter fonts-dejavu-core fonts-freefont-ttf fonts-wqy-microhei fonts-noto-color-emoji
)
testPackages=(
  "${appPackages[@]}" libgtest-dev libgmock-dev
  fonts-lohit-telu fonts-lohit-knda fonts-sil-padauk fonts-khmeros fonts-ipafont-gothic
)

# Installs those of the packages that the machine lacks. Where there is no apt-get, CMake says what it doesn't find.
needPackages() {
  command -v apt-get >/dev/null || return 0
  local missing asRoot=() proxies
  mapfile -t missing < <(comm -23 <(printf '%s\n' "$@" | sort) \
    <(dpkg-query -W -f '${Package} ${db:Status-Status}\n' "$@" 2>/dev/null | sed -n 's/ installed$//p' | sort -u))
  [ ${#missing[@]} -gt 0 ] || return 0

  [ "$(id -u)" = 0 ] || asRoot=(sudo)
  if [ "$(id -u)" = 0 ] || command -v sudo >/dev/null; then
    echo "Installing ${missing[*]}"
    mapfile -t proxies < <(env | grep -iE '^[a-z]+_proxy=')
    # The update may fail, for one source of many or since another program looks for updates: installing tells. Where no
    # source answers, it would try to fetch each package for itself.
    "${asRoot[@]}" env DEBIAN_FRONTEND=noninteractive "${proxies[@]}" sh -c '
      if said=$(apt-get -qq -o APT::Update::Post-Invoke-Success::="echo ANSWERED" update 2>&1) &&
        [ "${said%ANSWERED*}" = "$said" ]; then
        echo "E: ${said#W: }"
      else
        apt-get -qq -y -o DPkg::Lock::Timeout=600 -o APT::Status-Fd=1 install --no-install-recommends "$@" && echo DONE
      fi' sh "${missing[@]}" 2>&1 | followInstalling && return
  fi
  echo "Packages are missing. Install them as root, then start again:"
  echo "  apt-get update; apt-get install --no-install-recommends ${missing[*]}"
  exit 1
}

# Shows how far apt-get is, in one line of a terminal, and why it failed.
followInstalling() {
  local line percent step reason=
  while IFS= read -r line; do
    case $line in
      dlstatus:* | pmstatus:*)
        IFS=: read -r _ _ percent step <<<"$line"
        [ ! -t 1 ] || printf '\r\e[K%3d %% %.70s' "${percent%.*}" "$step"
        ;;
      pmerror:*) reason=${reason:-${line#*:*:*:}} ;;
      E:*) reason=${reason:-${line#E: }} ;;
      DONE) reason=DONE ;;
    esac
  done
  [ ! -t 1 ] || printf '\r\e[K'
  [ "$reason" != DONE ] || return 0
  [ -z "$reason" ] || echo "$reason"
  return 1
}

# Prepares a folder to build a preset in. One that was moved begins anew.
prepareBuild() {
  local preset=$1 folder=$2 anew=()
  if [ -n "$(find build ! -writable -print -quit 2>/dev/null)" ]; then
    echo "Files in build belong to somebody else, as after a start with sudo. This makes them yours:"
    printf '  sudo chown -R %q %q\n' "$(id -un)" "$PWD/build"
    exit 1
  fi
  mkdir -p "$folder"
  exec {lock}>"$folder/lock"  # until the script ends
  flock -n "$lock" || { echo "Waiting for another build in $folder"; flock "$lock"; }
  [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)" -ef . ] || anew=(--fresh)
  cmake --preset "$preset" -B "$folder" "${anew[@]}" >/dev/null
}
