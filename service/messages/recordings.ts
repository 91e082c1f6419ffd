import type { CallRecording } from '../../src/calls';
import { film } from '../demo/documents';
import { newId, type Patient } from '../world';

/** Stores the two videos of a recorded call, one for each side, and returns them. They become documents that no list
 *  shows. */
export const recordingsOf = (patient: Patient): CallRecording[] =>
  (['caller', 'callee'] as const).map((name) => {
    const date = new Date().toISOString();
    const file = { _id: newId(), name: `${name}.mp4` };
    const imageId = newId();
    patient.files.set(file._id, film);
    patient.records('image').push({
      _id: imageId,
      images: [file],
      docType: 'file_video',
      isRecording: true,
      date,
      dateCreated: date,
      dateUpdated: date,
    });
    return { name, imageId };
  });
