/** What the assistant brings to conversations, each called as its part. */
export * from './forms/conversation/extension';
export * from './thread/extension';
