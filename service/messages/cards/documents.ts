import { voiceOfDoctor } from '../../demo/directory-names';
import { documentWith, giveDocument } from '../../demo/documents';
import { text } from '../../demo/texts';
import { voiceOf } from '../voice';
import type { Card, Scene } from './card';

/** Documents belong to whom the conversation is about, or they couldn't be opened there. */
export function filesOf({ patient, share }: Scene, ...names: string[]) {
  const person = patient.family.get(share.childId ?? '') ?? patient;
  return names.flatMap((name) => documentWith(person, name) ?? giveDocument(person, name, patient.language) ?? []);
}

export const documents: Card = {
  words: text('document', 'Dokument', 'документ'),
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

export const documentToSign: Card = {
  words: text('sign', 'Unterschrift', 'подпис'),
  write: (scene) => ({
    images: filesOf(scene, 'consent.pdf'),
    message: scene.say(
      text(
        'Please fill in this consent and sign it before the examination.',
        'Bitte füllen Sie diese Einwilligung aus und unterschreiben Sie sie vor der Untersuchung.',
        'Моля, попълнете това съгласие и го подпишете преди изследването.',
      ),
    ),
  }),
};

export const pictures: Card = {
  words: text('picture', 'Bild', 'снимка'),
  write: (scene) => ({ images: filesOf(scene, 'knee-x-ray.jpg', 'discharge-letter-1.jpg', 'knee.dcm') }),
};

export const voice: Card = {
  words: text('voice', 'Stimme', 'глас'),
  write: ({ patient, share }) => ({
    audio: voiceOf(patient, voiceOfDoctor(share.associatedDoctor?.doctorName)),
  }),
};

export const videoRequest: Card = {
  words: text('video', 'Video', 'видео'),
  write: () => ({ systemMessageType: 'VideoRequestMessage', customMessageData: {} }),
};
