import type { ShellServices } from '../services';

/** Resolves when the first view is shown, or when it is certain that no view can be shown. In the second case, the user
 *  sees an error. */
export async function firstScreen({
  app,
  moduleService,
  userStart,
}: Pick<ShellServices, 'app' | 'moduleService' | 'userStart'>): Promise<void> {
  const { viewEngine } = app;
  const settled = new Promise<void>((resolve) => {
    viewEngine.bind('shown', () => resolve());
    viewEngine.bind('loadFailed', () => resolve());
  });
  await userStart.ready;
  // The module service also waits for `userStart.ready`. It then begins to open the first view, and replaces
  // `defaultViewReady` with the promise for that view. This line lets it do that first, so that the next line reads the
  // new promise.
  await undefined;
  const isComing = moduleService.defaultViewReady.then(() => (viewEngine.current ? settled : undefined));
  await Promise.race([settled, isComing]);
}
