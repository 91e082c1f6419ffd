import type { CreateProvider } from './provider';

/** One line for each provider. */
export const providers: CreateProvider[] = [];
