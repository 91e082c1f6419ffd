/** Extensions that the assistant adds to conversations. Each is exported under the name of its part. */
export * from './forms/conversation/extension';
export * from './thread/extension';
