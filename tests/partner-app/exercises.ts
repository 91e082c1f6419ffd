import { format } from './format';

/** Exercises that all components of the app and its layout share. */
export const exercises = ['walk', 'swim'];

export const inMinutes = (minutes: unknown): string => format(Number(minutes));
