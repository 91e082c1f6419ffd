/*
 * Connects a patient's tab with a doctor's page and checks that media flows on both sides, before
 * and after the doctor's page reloads. Once that call has ended, the same tab joins a group call,
 * which is judged by the state of its peer connections. The tab has to stay loaded throughout,
 * because those connections are read from its window.
 */
import { expectMedia, noteCalls, openDoctor } from '../support/calls';
import { expect, test } from '../support/engines/fixtures';

test.skip(({ engine }) => engine !== 'firefox', 'Chromium has more tests of calls, and WebKit has none of them here.');
test.slow();

test('a call stands again when the doctor’s page begins anew, and a group call finds its way', async ({
  browser,
  control,
  tab,
}) => {
  await tab.goto(control.openAddress('/m/?desktop=1#tabstrip-messages'));
  const list = tab.locator('#tabstrip-messages');
  await list.getByText('Our care team').waitFor();
  // Runs before the first call begins; a reload of the tab would discard what it sets up.
  await tab.evaluate(noteCalls);
  const [message] = await control.doctorWrites({ kind: 'call', fields: { version: 2 }, isSilent: true });
  const { _id: messageId, shareId } = message!;
  const { doctor } = await openDoctor(browser, message!);
  await control.push({ type: 'message', shareId, messageId, acceptVideoCall: true });
  await Promise.all([expectMedia(tab), expectMedia(doctor)]);
  await doctor.reload();
  await Promise.all([expectMedia(tab), expectMedia(doctor)]);
  await doctor.getByRole('button', { name: 'End the call' }).click();
  await tab.locator('#video-call').waitFor({ state: 'hidden' });

  const group = (await control.records('share')).find(({ isGroupChat }) => isGroupChat)!;
  await control.doctorWrites({ shareId: group._id, kind: 'groupCall', isSilent: true });
  await list.getByText('Our care team').click();
  await tab.locator('#doctor-thread .join-call button').last().click();
  const states = () =>
    tab.evaluate(() =>
      (window as unknown as { connections: RTCPeerConnection[] }).connections.map(
        ({ connectionState }) => connectionState,
      ),
    );
  // Connections of the ended call may still be listed, so one connected entry is enough.
  await expect.poll(states).toContain('connected');
});
