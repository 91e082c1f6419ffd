/*
 * Gets the microphone and, unless the query has `audio`, the camera. Then joins the call named by
 * `call`, with the signalling that `version` selects. The chosen side reports back through
 * callbacks that fill the patient's video and the status text.
 */
import { HostedDatabase } from '../../../src/platform/realtime-database/hosted-database';
import { EnvelopeSide } from './envelope-side';
import { RecordSide } from './record-side';

// This page simulates the doctor's side of a call.
const query = new URLSearchParams(location.search);
const find = <Kind extends Element>(selector: string) => document.querySelector<Kind>(selector)!;
const state = find('#state');
const callId = query.get('call')!;

async function start(): Promise<void> {
  const stream = await navigator.mediaDevices
    .getUserMedia({ audio: true, video: !query.has('audio') })
    .catch((error: Error) => {
      state.textContent = `No camera or microphone: ${error.message}`;
      // Thrown again so that `start` ends here and doesn't join the call without a stream.
      throw error;
    });
  find<HTMLVideoElement>('#own').srcObject = stream;

  const database = new HostedDatabase({ databaseURL: `${location.origin}/?ns=calls`, projectId: 'calls' }, 'doctor');
  const Side = query.get('version') === '2' ? RecordSide : EnvelopeSide;
  const side = new Side({
    callId,
    database,
    stream,
    createConnection: () => new RTCPeerConnection({ iceServers: [] }),
    onPicture(picture) {
      find<HTMLVideoElement>('#patient').srcObject = picture;
    },
    onState(name) {
      state.textContent = name;
    },
  });
  side.start();

  find('#leave').addEventListener('click', async () => {
    for (const track of stream.getTracks()) track.stop();
    // The side's last message must be written before the server is told; if writing fails, the
    // request isn't sent.
    await side.leave();
    await fetch(`/doctor-call/${callId}/end`, { method: 'POST' });
    state.textContent = 'The call is over.';
  });
}

void start();
