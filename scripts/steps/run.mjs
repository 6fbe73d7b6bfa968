// Everything in this folder runs before the packages are installed, so it uses Node's own modules only.
import {spawn} from 'node:child_process';
import {join} from 'node:path';
import {setTimeout} from 'node:timers/promises';
import {fileURLToPath} from 'node:url';

export const ROOT = fileURLToPath(new URL('../..', import.meta.url));

const QUIET_TOOLS = {EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1'};

const running = new Set();
process.on('exit', () => running.forEach((child) => child.kill()));

/** Runs a program to its end, and returns all that it has printed. */
export function capture(command, args, options) {
  return new Promise((resolve) => {
    const child = start(command, args, {...options, stdio: ['ignore', 'pipe', 'pipe']});
    let output = '';
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    child.on('error', (error) => resolve({ok: false, output: error.message}));
    child.on('close', (code) => resolve({ok: code === 0, output}));
  });
}

/**
 * Starts a program in the project's root, with the project's own tools on its path. It is ended when this process ends.
 */
export function start(command, args, {env, ...options} = {}) {
  const separator = process.platform === 'win32' ? ';' : ':';
  const PATH = [join(ROOT, 'node_modules', '.bin'), process.env.PATH].join(separator);
  const child = spawn(command, args, {
    cwd: ROOT,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: {...process.env, ...QUIET_TOOLS, PATH, ...env},
    ...options,
  });
  running.add(child);
  return child.on('close', () => running.delete(child));
}

/**
 * Runs a step that the rest depends on. When it fails, the command ends with the step's output and the advice. With
 * `busy`, a step whose output has this text is tried again for five minutes.
 */
export async function mustRun(title, command, args, {advice, busy, ...options}) {
  console.log(`${title} ...`);
  const until = Date.now() + 300_000;
  let {ok, output} = await capture(command, args, options);
  while (!ok && busy && output.includes(busy) && Date.now() < until) {
    await setTimeout(3000);
    ({ok, output} = await capture(command, args, options));
  }
  if (!ok) {
    console.error(output.trimEnd());
    giveUp(advice);
  }
}

export function giveUp(advice) {
  console.error(`\n${advice}`);
  process.exit(1);
}

/** Hands the terminal to the practice server, and ends when it ends. */
export function serve(args) {
  const server = start('node', ['--import', 'tsx', 'chat_server/index.ts', ...args]);
  process.on('SIGINT', () => process.exit(0));
  process.on('SIGTERM', () => process.exit(0));
  server.on('close', (code) => process.exit(code ?? 0));
}
