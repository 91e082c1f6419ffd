/** What the messages themselves bring to every conversation, each called as its part. Other features add theirs in their own
 *  `register.ts`. */
export * from './appointments';
export * from './attachments/extension';
export * from './audio/extension';
export * from './cards';
export * from './diagnosis/conclusion-cards';
export * from './groups/extension';
export * from './paying';
export * from './referrals/referral-cards';
export * from './waiting-room/extension';
