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
  // When the user is known, the module service replaces `defaultViewReady`, but one microtask later than the line
  // above. Without this wait, the line below would use the old promise, which has already resolved.
  await undefined;
  const isComing = moduleService.defaultViewReady.then(() => (viewEngine.current ? settled : undefined));
  await Promise.race([settled, isComing]);
}
