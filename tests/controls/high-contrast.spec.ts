import { expect, test } from '@playwright/test';
import { openBench } from '../support/workbench';

test.use({ forcedColors: 'active', colorScheme: 'dark' });

for (const [bench, role, name] of [
  ['Fields', 'checkbox', 'Terms & Conditions'],
  ['Rows', 'switch', 'Reminders for treatments'],
] as const)
  test(`in high contrast a ${role} shows its state and the keyboard's place`, async ({ page }) => {
    await openBench(page, bench);
    const control = page.getByRole(role, { name }).first();
    await control.scrollIntoViewIfNeeded();
    const box = (await control.boundingBox())!;
    const clip = { x: box.x - 8, y: box.y - 8, width: box.width + 16, height: box.height + 16 };
    const picture = () => page.screenshot({ clip, animations: 'disabled', caret: 'initial' });
    const isChecked = await control.isChecked();
    const before = await picture();
    await control.focus();
    await expect.poll(async () => (await picture()).equals(before)).toBe(false);
    const focused = await picture();
    await page.keyboard.press('Space');
    await expect(control).toBeChecked({ checked: !isChecked });
    await expect.poll(async () => (await picture()).equals(focused)).toBe(false);
  });
