# What ./play and ./test share: everything a fresh Debian 12 lacks, the pictures, and the build.
# Sourced from the top folder.

packages=(
  clang-19 libclang-rt-19-dev llvm-19 libstdc++-12-dev cmake ninja-build pkg-config ccache mold ca-certificates xdg-utils python3
  libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev
  nlohmann-json3-dev libpugixml-dev libcurl4-openssl-dev zlib1g-dev libzip-dev libssl-dev libsystemd-dev
  libgtest-dev libgmock-dev libbenchmark-dev
)

has_node() {
  command -v npm >/dev/null && node -e 'process.exit(parseInt(process.versions.node) >= 18 ? 0 : 1)' 2>/dev/null
}

install_packages() {
  has_node || packages+=(nodejs npm)
  local missing=() package
  for package in "${packages[@]}"; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing ${missing[*]}"
  local as_root=()
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  "${as_root[@]}" apt-get -qq update
  # A fresh system warns of its own missing tools: only who fails hears it.
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq -y --no-install-recommends install "${missing[@]}" \
    >build/packages.log 2>&1 || { cat build/packages.log; return 1; }
}

# Pictures and fonts come as npm packages; they are installed again only when their list changed.
install_art_packages() {
  [ -f package-lock.json ] || return 0
  cmp -s package-lock.json node_modules/.installed-lock && return
  npm ci --no-audit --no-fund --loglevel=error >/dev/null
  cp package-lock.json node_modules/.installed-lock
}

pack_art() {
  [ -f tools/art/pack.mjs ] || return 0
  node tools/art/pack.mjs --out build/content/art
}

configure() {
  # What CMake noted may be of the folder's earlier place, or only half of it.
  cmake --preset "$@" >build/configure.log 2>&1 || cmake --fresh --preset "$@" >build/configure.log 2>&1 ||
    { cat build/configure.log; return 1; }
}

# prepare PRESET [TARGET]: afterwards build/PRESET, or that part of it, is up to date.
prepare() {
  mkdir -p build
  {
    # 1: somebody has it. Where nothing can be locked it goes on at once.
    flock --nonblock 9 || [ $? -ne 1 ] || { echo "Another ./play or ./test is building: waiting for it"; flock 9; }
    bring_up_to_date "$@"
  } 9>build/lock # closed again before the game starts
}

bring_up_to_date() {
  install_packages
  install_art_packages
  pack_art
  configure "$1" && cmake --build --preset "$1" ${2:+--target "$2"} && return
  # Files that are compiled as one may clash over a name; alone each of them is fine.
  echo "Building file by file"
  configure "$1" -DPURRFOLD_UNITY=OFF && cmake --build --preset "$1" ${2:+--target "$2"}
}
