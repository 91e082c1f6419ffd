export const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** Milliseconds after which the application stops waiting for a clinic's script. Otherwise a script that hangs would
 *  keep messages and calls from the patient. */
export const EDITION_PATIENCE = 10_000;
