import { expect, type Page } from '@playwright/test';
import type { Services } from '../../src/shell/services';
import type { Control } from './control';

/** Opens a conversation about the patient's daughter above the current view, as "Chat" does during a call. */
export async function openChildConversation(page: Page, control: Control): Promise<void> {
  const { _id: shareId } = (await control.records('share')).find(({ childId }) => childId)!;
  await page.evaluate((shareId) => {
    const { $ms } = globalThis as unknown as { $ms: Services['moduleService'] };
    return $ms.getModuleByName('messages')!.openThreadView(shareId);
  }, String(shareId));
  await expect(page.locator('#doctor-thread').getByRole('textbox')).toBeVisible();
  await expect(page.locator('#doctor-thread header')).toContainText('Sofie Jensen');
}
