/** Extensions that the messages section itself adds to conversations. */
export * from './appointments';
export * from './attachments/extension';
export * from './audio/extension';
export * from './cards';
export * from './diagnosis/conclusion-cards';
export * from './groups/extension';
export * from './paying';
export * from './referrals/referral-cards';
export * from './waiting-room/extension';
