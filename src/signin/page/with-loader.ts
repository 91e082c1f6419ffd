import type { Application } from '../../toolkit';

/** Shows the loading indicator while `work` runs, so that nothing can be pressed. After a success it stays until the
 *  next view or page replaces it. */
export async function withLoader<Reply>(
  app: Pick<Application, 'showLoading' | 'hideLoading'>,
  work: () => Promise<Reply>,
): Promise<Reply> {
  app.showLoading();
  try {
    return await work();
  } catch (error) {
    app.hideLoading();
    throw error;
  }
}
