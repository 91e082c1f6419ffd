/** Where the device keeps the private-key record. Without one, no page of the application shows anybody's records. */
export const STORED_UNDER = 'securityKey';
