# Sourced by ./run and ./check: installs missing packages and builds. Quick when nothing has changed.

fail() { echo "$*" >&2; exit 1; }

install_packages() {
  local wanted missing=() name
  wanted=$(sed 's/#.*//' packages.txt)
  for name in $wanted; do
    dpkg-query -W -f='${Status}' "$name" 2>/dev/null | grep -q 'ok installed' || missing+=("$name")
  done
  [ ${#missing[@]} -gt 0 ] || return 0

  local as_root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "These packages are missing, and there is no sudo to install them: ${missing[*]}"
    as_root=(sudo)
  fi
  echo "Installing ${missing[*]}"
  "${as_root[@]}" apt-get update -qq || fail "apt-get update failed: the list of packages cannot be read."
  for name in "${missing[@]}"; do
    apt-cache show "$name" >/dev/null 2>&1 || fail "Debian has no package named $name (see packages.txt)."
  done
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" \
    >/dev/null || fail "A package could not be installed: ${missing[*]}"
}

# build PRESET FOLDER
build() {
  local output
  output=$(cmake --preset "$1" 2>&1) || fail "$output"$'\n'"Configuring failed."
  cmake --build "$2" || fail "Building failed."
}
