// Plain JavaScript, since the set-up fills the folder before anything is built.
const COMMON = { darwin: 'darwin-arm64', win32: 'win32-x64' }

export const ffmpegFolder = ({ platform, arch }) => COMMON[platform] ?? `${platform}-${arch}`
