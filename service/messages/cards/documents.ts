import { voiceOfDoctor } from '../../demo/directory-names';
import { documentWith, giveDocument } from '../../demo/documents';
import { type Text, text } from '../../demo/texts';
import { voiceOf } from '../voice';
import { type Card, notPrepared, personOf, type Scene } from './card';

/** Returns documents of the person whom the conversation is about. Documents of others couldn't be opened there. */
export const filesOf = (scene: Scene, ...names: string[]) =>
  names.flatMap((name) => documentWith(personOf(scene), name) ?? []);

const ofRecord = (names: string[], message?: Text): Card['write'] => {
  return (scene) => {
    const images = filesOf(scene, ...names);
    // If the person has none of these documents, the doctor only writes that there is nothing to send. No documents are
    // created in that case, because they would mention illnesses that this person never had.
    const words = images.length ? message : notPrepared;
    return { ...(images.length && { images }), ...(words && { message: scene.say(words) }) };
  };
};

export const documents: Card = {
  words: text('document', 'Dokument', 'документ'),
  write: ofRecord(
    ['blood-test.pdf'],
    text(
      'Here are the values of your blood test.',
      'Hier sind die Werte Ihrer Blutuntersuchung.',
      'Ето стойностите от кръвните Ви изследвания.',
    ),
  ),
};

export const documentToSign: Card = {
  words: text('sign', 'Unterschrift', 'подпис'),
  write: (scene) => ({
    images: [
      documentWith(personOf(scene), 'consent.pdf') ??
        giveDocument(personOf(scene), 'consent.pdf', scene.patient.language),
    ],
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
  write: ofRecord(
    ['knee-x-ray.jpg', 'discharge-letter-1.jpg', 'knee.dcm'],
    text('This came from the hospital.', 'Das kam aus dem Krankenhaus.', 'Това дойде от болницата.'),
  ),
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
