export const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** Nobody waits longer for what an edition does: messages and calls are behind it. */
export const EDITION_PATIENCE = 10_000;
