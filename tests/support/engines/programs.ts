import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import { once } from 'node:events';

/** Programs that are ended together, the last one first. */
export class Programs {
  readonly #running: ChildProcess[] = [];

  start(command: string, args: string[], options: SpawnOptions = {}): ChildProcess {
    const program = spawn(command, args, { stdio: 'ignore', ...options });
    this.#running.push(program);
    return program;
  }

  /** Starts a virtual screen and resolves with its name. With a screen, a browser has a mouse and draws as it does for
   *  people. */
  async openScreen(): Promise<string> {
    const args = ['-displayfd', '3', '-screen', '0', '1600x1200x24', '-nolisten', 'tcp'];
    const screen = this.start('Xvfb', args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
    const [number] = await once(screen.stdio[3]!, 'data');
    return `:${String(number).trim()}`;
  }

  async end(): Promise<void> {
    for (const program of this.#running.reverse()) {
      if (program.exitCode !== null || program.signalCode !== null) continue;
      program.kill();
      await once(program, 'exit');
    }
  }
}
