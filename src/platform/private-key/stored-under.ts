/** Key in `localStorage` of the private-key record, without which no page of the application shows health records. */
export const STORED_UNDER = 'securityKey';
