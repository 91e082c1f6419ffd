export const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** Milliseconds after which the application stops waiting for a clinic's script, because messages and calls come after
 *  it. */
export const EDITION_PATIENCE = 10_000;
