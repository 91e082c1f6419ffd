/** Key under which `localStorage` contains the private-key record. Without that record, no page of the application
 *  shows health records. */
export const STORED_UNDER = 'securityKey';
