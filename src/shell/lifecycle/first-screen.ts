import type { ShellServices } from '../services';

/** Resolves when the first view is in place, or when it is clear that none will come: the user has then been told why. */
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
  // The section begins at the same moment: its promise is there a step later.
  await undefined;
  const isComing = moduleService.defaultViewReady.then(() => (viewEngine.current ? settled : undefined));
  await Promise.race([settled, isComing]);
}
