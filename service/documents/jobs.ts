import type { MergeTask } from './merge-pages';

/** What a worker can do. Each job loads its packages when it is first asked for. */

export const drawMedical = async (file: Uint8Array) => (await import('./draw-medical')).drawMedical(file);

export const mergePages = async (task: MergeTask) => (await import('./merge-pages')).mergePages(task);

export const openArchive = async (file: Uint8Array) => (await import('./open-archive')).openArchive(file);
