/*
 * Registers the view immediately, but passes the extension as a function whose dynamic import runs
 * when called.
 */
import type { Services } from '../../shell/services';
import { attachImageView } from './views';

export function registerAttachments({ threadExtensions, viewService }: Services): void {
  viewService.registerViews([attachImageView]);
  threadExtensions.add('threadAttachImage', async () => (await import('./extension')).attachmentsExtension);
}
