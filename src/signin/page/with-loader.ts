import type { Application } from '../../toolkit';

/** Nothing can be pressed until the work is done. What follows it, a view or another page, ends the loader. */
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
