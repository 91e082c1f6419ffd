/*
 * Turns one campaign message into bubbles, each a shallow copy of the card with its own text or
 * pictures and a flag for its place in the group. A message without a campaign is left unchanged.
 */
import type { PreparedMessage } from '../../model/prepared-message';

declare module '../../model/prepared-message' {
  interface PreparedMessage {
    campaignMessages?: PreparedMessage[];
    campaignVisible?: boolean;
    campaign_msgSingle?: boolean;
    campaign_msgFirst?: boolean;
    campaign_msgMiddle?: boolean;
    campaign_msgLast?: boolean;
  }
}

const FLAGS = {
  single: 'campaign_msgSingle',
  first: 'campaign_msgFirst',
  middle: 'campaign_msgMiddle',
  last: 'campaign_msgLast',
} as const;

/** Splits a campaign's message into several bubbles: one for each text, and one for all pictures. */
export function prepareCampaign(card: PreparedMessage): void {
  const { campaign, images } = card.originalMessage;
  if (!campaign) return;
  const parts = (campaign.messages ?? []).map((text): Partial<PreparedMessage> => ({ text, images: undefined }));
  if (images?.length) parts.push({ text: '', images });
  card.campaignMessages = parts.map((part, index) => {
    const groupStatus = placeOf(index, parts.length);
    return { ...card, ...part, groupStatus, [FLAGS[groupStatus]]: true };
  });
  card.campaignVisible = campaign.visible;
}

/**
 * Three parts give first, middle, last. A count of 1 is checked before the index, because index 0
 * would otherwise make a lone bubble "first".
 */
function placeOf(index: number, count: number): keyof typeof FLAGS {
  if (count === 1) return 'single';
  if (index === 0) return 'first';
  return index === count - 1 ? 'last' : 'middle';
}
