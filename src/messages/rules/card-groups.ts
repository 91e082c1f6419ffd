import type { PreparedMessage } from '../model/prepared-message';

type GroupStatus = PreparedMessage['groupStatus'];

/** Groups consecutive cards that have the same sender and day. Returns the position of each card in its group. */
export function groupStatusesOf(
  cards: Pick<PreparedMessage, 'breakingGroup' | 'dateVisible' | 'noGroup' | 'senderId'>[],
): GroupStatus[] {
  const statuses: GroupStatus[] = [];
  cards.forEach((card, index) => {
    const previous = cards[index - 1];
    if (!previous || previous.breakingGroup || card.dateVisible || card.senderId !== previous.senderId) {
      statuses.push('single');
      return;
    }
    if (!(card.breakingGroup && card.noGroup))
      statuses[index - 1] = statuses[index - 1] === 'single' ? 'first' : 'middle';
    statuses.push('last');
  });
  return statuses;
}
