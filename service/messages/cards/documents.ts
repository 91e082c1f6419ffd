import { copyDocument, documentWith } from '../../demo/documents';
import { text } from '../../demo/texts';
import { voiceOf } from '../voice';
import type { Card, Scene } from './card';

/** Sends documents that the patient has. Somebody of the family gets them as their own, or couldn't open them. */
export function filesOf({ patient, share }: Scene, ...names: string[]) {
  const person = patient.family.get(share.childId ?? '') ?? patient;
  return names.flatMap((name) => documentWith(person, name) ?? copyDocument(patient, person, name) ?? []);
}

export const documents: Card = {
  words: text('document', 'dokument', 'документ'),
  write: (scene) => ({
    images: filesOf(scene, 'blood-test.pdf'),
    message: scene.say(
      text(
        'Here are the values of your blood test.',
        'Hier sind die Werte Ihrer Blutuntersuchung.',
        'Ето стойностите от кръвните Ви изследвания.',
      ),
    ),
  }),
};

export const pictures: Card = {
  words: text('picture', 'bilder', 'снимк'),
  write: (scene) => ({ images: filesOf(scene, 'knee-x-ray.jpg', 'discharge-letter-1.jpg', 'knee.dcm') }),
};

export const voice: Card = {
  words: text('voice', 'stimme', 'глас'),
  write: ({ patient }) => ({ audio: voiceOf(patient, 'doctor') }),
};

export const videoRequest: Card = {
  words: text('video', 'video', 'видео'),
  write: () => ({ systemMessageType: 'VideoRequestMessage', customMessageData: {} }),
};
