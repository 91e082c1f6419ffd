/** Extensions of conversations that belong to the messages section itself. Each export has the name of its part. Other
 *  features add their extensions in their own `register.ts`. */
export * from './appointments';
export * from './attachments/extension';
export * from './audio/extension';
export * from './cards';
export * from './diagnosis/conclusion-cards';
export * from './groups/extension';
export * from './paying';
export * from './referrals/referral-cards';
export * from './waiting-room/extension';
