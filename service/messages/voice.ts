/*
 * Stores voice messages for a patient and reads them back. The bytes and the record are kept apart
 * and linked by the file's id, so both have to be stored for a message to be playable. Sample
 * recordings for three speakers in three languages are loaded once with the module and saved
 * through the same path as real ones.
 */
import { readFileSync } from 'node:fs';
import type { VoiceMessage } from '../../src/messages';
import { newId, type Patient } from '../world';

/** Name of the collection with voice messages. The recordings themselves are among the patient's files. */
const collection = 'audio';

export function saveVoice(patient: Patient, bytes: Buffer, audioDuration: number): VoiceMessage {
  const file = { _id: newId(), name: 'voice-message.mp3' };
  const now = new Date().toISOString();
  const record = { _id: newId(), images: [file], audioDuration };
  patient.files.set(file._id, bytes);
  patient.records(collection).push({ ...record, dateCreated: now, dateUpdated: now });
  // The caller gets the record without the two dates, which only the stored copy has.
  return record;
}

export async function voiceFile(patient: Patient, recordId: unknown, fileId: unknown): Promise<Buffer | undefined> {
  const record = patient.records(collection).find(({ _id }) => _id === recordId);
  const files = (record?.images ?? []) as VoiceMessage['images'];
  // The file is read only if the record lists its id. An unknown record has no files, so it gives
  // undefined as well.
  return files.some(({ _id }) => _id === fileId) ? patient.readFile(String(fileId)) : undefined;
}

/**
 * Reads synchronously while the module loads, so a missing recording stops the start and not a
 * later request.
 */
const read = (who: string, language: string) =>
  readFileSync(new URL(`../demo/files/voice/${who}-${language}.mp3`, import.meta.url));

const spoken = (who: string) => ({ en: read(who, 'en'), de: read(who, 'de'), bg: read(who, 'bg') });

const voices = { woman: spoken('woman'), man: spoken('man'), patient: spoken('patient') };
const SECONDS = 8;

/** Returns a new voice message with a few spoken sentences. */
export function voiceOf(patient: Patient, who: keyof typeof voices): VoiceMessage {
  const recordings = voices[who];
  // A patient with a language that has no recording hears the English one.
  return saveVoice(patient, recordings[patient.language as 'en'] ?? recordings.en, SECONDS);
}
