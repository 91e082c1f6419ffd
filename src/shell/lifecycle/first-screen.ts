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
  // Waits one microtask, until the module service has replaced `defaultViewReady`.
  await undefined;
  const isComing = moduleService.defaultViewReady.then(() => (viewEngine.current ? settled : undefined));
  await Promise.race([settled, isComing]);
}
