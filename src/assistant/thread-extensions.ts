/** Extensions that the assistant adds to conversations. Each export has the name of the property that it adds to a
 *  conversation's view model. */
export * from './forms/conversation/extension';
export * from './thread/extension';
