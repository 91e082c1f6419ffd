import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { acceptVideoCallMessage } from './accept-call';
import { currentCall } from './current-call';

const getJSON = vi.fn();
const navigateToView = vi.fn();
const hideLoading = vi.fn();
const services = fakeServices({
  app: { showLoading() {}, hideLoading },
  featureParts: { ready: async () => {} },
  messageController: { messageService: { addDbThread: (thread: object) => thread } } as never,
  requests: { getJSON },
  user: { getFeatureFlag: async () => undefined },
  viewService: { navigateToView },
});

beforeEach(() => {
  vi.resetAllMocks();
  vi.spyOn(console, 'error').mockReturnValue();
  currentCall.id = '';
});

test.each([
  ['one request is lost', [0], 1],
  ['two are lost', [0, 0], 1],
  ['the line is dead', [0, 0, 0], 0],
  ['the call isn’t there any more', [404], 0],
])('the user answers a call, and %s', async (_name, failures, calls) => {
  for (const status of failures) getJSON.mockRejectedValueOnce(RequestError.of({ status }));
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: { callId: 'call' } });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect([navigateToView.mock.calls.length, hideLoading.mock.calls.length]).toEqual([calls, 1]);
});
