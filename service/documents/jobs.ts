import type { MergeTask } from './merge-pages';

/** Jobs that a worker thread can run. Each one loads its packages when it is first used. */

export const drawMedical = async (file: Uint8Array) => (await import('./draw-medical')).drawMedical(file);

export const mergePages = async (task: MergeTask) => (await import('./merge-pages')).mergePages(task);

export const openArchive = async (file: Uint8Array) => (await import('./open-archive')).openArchive(file);
