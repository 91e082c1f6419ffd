/** Paths on our own server for requests about the user's keys. */
export const keyOperations = ['store-privatekey-new', 'user-securitykey'] as const;
