/*
 * Checks that none of 1000 received tracks has the SSRC of the probator, the extra RTP stream of
 * mediasoup-client, because two streams with one SSRC couldn't be told apart.
 */
import { generateProbatorRtpParameters } from 'mediasoup-client/ortc';
import { expect, test } from 'vitest';
import { ReceivedTrack } from './received-track';
import { SentTrack } from './sent-track';

test('however many tracks there were, none has the number of the one that pages add themselves', () => {
  const line = {} as never;
  const source = new SentTrack('A', 'video', 1, line);
  const parameters = Array.from({ length: 1000 }, () => new ReceivedTrack(source, line).description.rtpParameters);
  const [own] = generateProbatorRtpParameters(parameters[0]!).encodings!;
  expect(parameters.map(({ encodings }) => encodings[0]!.ssrc)).not.toContain(own!.ssrc);
});
