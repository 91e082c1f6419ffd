/*
 * Checks a video call that runs in a frame made by an outside library. bringRooms gives the page a
 * small library of this kind, whose frame is an empty black box. The doctor's message then decides
 * what joining does: without a room it ends in an error, and with one the frame opens and can be
 * put aside.
 */
import { expect, test } from './support/fixtures';

/** Adds the frame of an outside video service to the page, as the library of that service does. */
function bringRooms(): void {
  const createFrame = ({ iframeStyle }: { iframeStyle: Partial<CSSStyleDeclaration> }) => {
    const frame = document.createElement('iframe');
    Object.assign(frame.style, iframeStyle, { background: 'black' });
    document.body.append(frame);
    // Keeps one handler for each event, so a later one replaces the earlier.
    const handlers: Record<string, () => void> = {};
    return {
      iframe: () => frame,
      on: (event: string, handler: () => void) => {
        handlers[event] = handler;
      },
      // Reports the joining at once. The page must have registered its handler before, or this
      // call rejects.
      join: async () => handlers['joined-meeting']!(),
      destroy: () => frame.remove(),
    };
  };
  Object.assign(window, { callFrameLibrary: { createFrame } });
}

test('a call in an outside room is put aside and taken up again; one without an address says so', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  // The function is sent to the page as text, so it can't use anything declared outside itself. It
  // has to be added before openHome loads the page.
  await page.addInitScript(bringRooms);
  await control.change({ customData: { featureFlags: { useThirdPartyForSingleCalls: true } } });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
  const join = page.locator('.join-call').getByRole('button', { name: 'Start video call' });

  // Has no videoRoom, so there is no address to join.
  await control.doctorWrites({ kind: 'call', fields: { customMessageData: { customVideoLib: true } } });
  await join.click();
  await expect(page.getByRole('alertdialog')).toContainText('There was a problem joining the video call');
  await page.keyboard.press('Enter');

  const customMessageData = { customVideoLib: true, videoRoom: { url: 'https://rooms.example/1' } };
  await control.doctorWrites({ kind: 'call', fields: { customMessageData } });
  await join.click();
  const frame = page.locator('#third-party-call');
  await expect(frame).toBeVisible();
  await page.locator('#minimize-third-party-call').click();
  await expect(frame).toBeHidden();
  await page.locator('.return-to-call').click();
  await expect(frame).toBeVisible();
});
