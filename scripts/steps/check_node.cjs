// Loaded before each command, since an old Node cannot even parse the commands themselves.
const OLDEST = [20, 19];

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < OLDEST[0] || (major === OLDEST[0] && minor < OLDEST[1])) {
  console.error(`\nThis is Node ${process.versions.node}: install Node ${OLDEST.join('.')} or newer and try again.`);
  process.exit(1);
}
