/*
 * Greets the patient, naming the thread's other participant if there is a thread; otherwise
 * `startOver` selects the text.
 */
import { format, texts } from '../../../localization';
import type { BotStep } from '../bot-run';

export const openingStep: BotStep = async (run) => {
  const { thread } = run.purpose;
  const welcome = run.startOver ? texts.welcomeToChat : texts.welcomeToVemoraChat;
  await run.chat.botBubble(thread ? format(texts.assistantWelcome, thread.otherParticipant!.displayName) : welcome);
};
