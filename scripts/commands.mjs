import { spawn } from 'node:child_process';

/** Runs a command to its end; resolves to whether it succeeded. Its output follows when it failed or is wanted. */
export function runCommand(name, command, { live = false, env = {} } = {}) {
  const started = performance.now();
  return new Promise(resolve => {
    const child = spawn(command, {
      shell: true,
      stdio: live ? 'inherit' : 'pipe',
      env: { ...process.env, ...env },
    });
    const output = [];
    child.stdout?.on('data', chunk => output.push(chunk));
    child.stderr?.on('data', chunk => output.push(chunk));
    child.on('close', code => {
      const seconds = ((performance.now() - started) / 1000).toFixed(1);
      console.log(`${code === 0 ? 'ok  ' : 'FAIL'} ${name} (${seconds} s)`);
      if (code !== 0) process.stdout.write(Buffer.concat(output));
      resolve(code === 0);
    });
  });
}
