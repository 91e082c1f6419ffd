/*
 * Checks what clinics' scripts see of a request: what `ajax` passes on to the inner
 * `requests.ajax`, and the shape of the failure that they catch. The inner functions are mocks, so
 * nothing is sent.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { publicRequests } from './public-requests';
import { RequestError } from './request-error';
import type { RequestOptions } from './requests';

test('scripts send texts as they are, with headers of their own, and cannot change the time-out', async () => {
  const ajax = vi.fn(async (_url: string, _options: RequestOptions) => 'reply');
  const server = publicRequests(fakeServices({ requests: { ajax: ajax as never } }));
  const request = {
    url: '/api/v1/botapi',
    method: 'POST',
    data: '{"a":1}',
    contentType: 'application/json; charset=utf-8',
    timeout: 60_000,
    beforeSend: (xhr: { setRequestHeader(name: string, value: string): void }) => xhr.setRequestHeader('X-Own', '1'),
    complete: vi.fn(),
  } as const;
  expect(await server.ajax(request)).toBe('reply');
  expect(request.complete).toHaveBeenCalledTimes(1);
  const [url, { body, headers, timeout }] = ajax.mock.lastCall!;
  // `timeout` is undefined although the script asked for 60,000, because `ajax` picks the options
  // that it passes on by name, and `timeout` isn't among them.
  expect([url, headers, timeout]).toEqual(['/api/v1/botapi', { 'X-Own': '1' }, undefined]);
  // The content type travels as the type of the `Blob`, not as a header, so `headers` above holds
  // nothing but `X-Own`.
  expect([(body as Blob).type, await (body as Blob).text()]).toEqual(['application/json; charset=utf-8', '{"a":1}']);
});

test('scripts read the text and the reply of a failure', async () => {
  const getJSON = () => Promise.reject(new RequestError('Too young', 400, 'Too young'));
  const server = publicRequests(fakeServices({ requests: { getJSON } }));
  const failure = await server.getJSON('/api/v1/botapi').catch((error) => error);
  expect(failure).toMatchObject({ error: 'Too young', xhr: { status: 400, responseText: 'Too young' } });
  expect(String(failure)).toBe('Too young');
});
