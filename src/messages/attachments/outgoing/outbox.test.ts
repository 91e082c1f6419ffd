/*
 * Checks how the outbox ends a message: after a failed attempt, when the conversation shows it
 * first, and which thumbnails it keeps. The real Outbox and its documents run against mocked
 * sending, uploading and picture code, so the tests read the outcome from `outbox.items` or from
 * the calls that the mocks recorded.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ImageRecord } from '../../../documents';
import { fakeServices } from '../../../shell/fake-services';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import { Outbox } from './outbox';

// Replaces image decoding and canvas work. As `shrinkPicture` gives a non-empty string here, each
// picture held under its file name leads to a `keepThumbnail` call.
vi.mock('./local-picture', () => ({ readPicture: async (src: string) => ({ src }), shrinkPicture: () => 'small' }));

const saveNewImages = vi.fn();
const sendThreadMessage = vi.fn(async () => true);
const onImagesAttached = vi.fn();
const keepThumbnail = vi.fn();
const thread = { threadKey: 's1' };
const conversation = { thread, sendThreadMessage, onImagesAttached } as unknown as PatientThreadViewModel;
const stored = [{ _id: 'i1', images: [{ name: 'letter.txt' }] }] as ImageRecord[];
let outbox: Outbox;

/** Sends a document that is already uploaded. If `arrives` is false, sending the message fails. */
async function send(arrives: boolean) {
  const item = outbox.add(conversation, [new File(['text'], 'letter.txt')]);
  sendThreadMessage.mockResolvedValueOnce(arrives);
  await item.send(stored);
  return item;
}

beforeEach(() => {
  // Clears the recorded calls, but `sendThreadMessage` still resolves with true unless a test
  // overrides it.
  vi.clearAllMocks();
  outbox = new Outbox(fakeServices({ imageService: { saveNewImages, keepThumbnail } }));
});

test('trying again sends the message, not the files once more', async () => {
  const item = await send(false);
  expect(outbox.of(thread).map(({ state }) => state)).toEqual(['failed']);
  await item.onTryAgain();
  // One failed and one successful attempt make two sends. Nothing is uploaded, because the first
  // `send` left the stored records in the item.
  expect([saveNewImages, sendThreadMessage, onImagesAttached].map(({ mock }) => mock.calls.length)).toEqual([0, 2, 1]);
  expect(outbox.items).toEqual([]);
});

test('a message that arrived after all is not offered again; another one with the same form is', async () => {
  await send(false);
  // The ids differ, `other` against `i1`, so the item stays although the file name is the same.
  outbox.settle(thread, [{ ...stored[0]!, _id: 'other' }]);
  // A message to another doctor contains the same document. The document for this conversation must stay in the outbox.
  outbox.settle({ threadKey: 's2' }, stored);
  expect(outbox.items).toHaveLength(1);
  outbox.settle(thread, stored);
  expect(outbox.items).toEqual([]);
  expect(onImagesAttached).toHaveBeenCalledExactlyOnceWith(stored);
});

test('a message that is read before the answer to it comes is shown once', async () => {
  const item = outbox.add(conversation, stored);
  sendThreadMessage.mockImplementationOnce(async () => {
    // Settling closes the item before `send` does. The second close finds it gone from the outbox
    // and reports nothing.
    outbox.settle(thread, stored);
    expect(outbox.items).toEqual([]);
    return true;
  });
  await item.send(stored);
  expect(onImagesAttached).toHaveBeenCalledOnce();
});

test.each([
  ['each of its own', ['a.jpg', 'b.jpg'], ['0', '1']],
  ['none that could be that of another one', ['image.jpg', 'image.jpg'], []],
])('photos that were just sent show %s', async (_, names, kept) => {
  const files = names.map((name) => new File([name], name, { type: 'image/jpeg' }));
  const item = outbox.add(conversation, files);
  // Pictures are read in the background after `add`. Sending sooner could find none to keep.
  await vi.waitFor(() => expect(item.documents.every(({ thumbnailSize }) => thumbnailSize)).toBe(true));
  await item.send(names.map((name, index) => ({ _id: String(index), images: [{ name }] })) as ImageRecord[]);
  expect(keepThumbnail.mock.calls.map(([id]) => id)).toEqual(kept);
});
