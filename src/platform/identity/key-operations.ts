/** What our own server is asked for with the user's keys. */
export const keyOperations = ['store-privatekey-new', 'user-securitykey'] as const;
