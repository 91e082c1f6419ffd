import { format } from './format';

/** Shared by all components of the app, and by its layout. */
export const exercises = ['walk', 'swim'];

export const inMinutes = (minutes: unknown): string => format(Number(minutes));
