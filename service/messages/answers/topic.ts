import type { ThreadMessage } from '../../../src/messages';
import type { Text } from '../../demo/texts';
import { holds } from '../words';

/** Something that doctors have answers to. */
export interface Topic {
  fits(message: ThreadMessage): unknown;
  /** Said one after the other while the talk is about it. */
  lines: Text[];
}

/** Messages with one of these words. */
export const about = (words: Text, ...lines: Text[]): Topic => ({
  fits: ({ message = '' }) => holds(message, words),
  lines,
});
