import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { conversationsOf, readFile } from '../helpdesk/conversations.ts';
import type { Services } from '../services.ts';
import { ANSWERED, PRINTER, SMALL_TALK } from './content/supportTalks.ts';
import { DEMO_CLINIC } from './demoClinics.ts';
import { drawPrintWindow } from './drawPrintWindow.ts';
import { demoEmails } from './team.ts';

const LONG_TALK = 2000;
const TALKS_A_DAY = 3;
const HADI = 'هادي من فريق الدعم';

/**
 * Lets the owner have talked to the support: one conversation is over, another has an answer that nobody has read. In a
 * large clinic one has gone on for years.
 */
export const askSupport = async (
  { accounts, store }: Services,
  { isLarge, now }: { isLarge: boolean; now: Date },
): Promise<void> => {
  const userId = accounts.findAccount({ email: demoEmails[0] ?? '' })?.id;
  if (!userId || store.remember('demo_support', () => 'none') === 'asked') return;
  const { default: sharp } = await import('sharp');
  const drawing = await sharp(Buffer.from(drawPrintWindow())).png({ palette: true }).toBuffer();
  const picture = await readFile(new File([new Uint8Array(drawing)], 'نافذة الطباعة.png', { type: 'image/png' }));

  const conversations = conversationsOf(store);
  const user = { userId, organizationId: DEMO_CLINIC, client: { version: '0.1.0' } };

  const play = (lines: typeof PRINTER, begun: number): string => {
    let conversationId: string | undefined;
    for (const { after, by, text, hasPicture } of lines) {
      const at = new Date(begun + after * MINUTE_MS);
      if (!by || !conversationId) {
        // Whoever writes has read what stands above.
        if (conversationId) conversations.markSeen(conversationId);
        conversationId = conversations.ask(user, text, { conversationId, at }).conversation_id;
      } else {
        const author = by === 'person' ? 'agent' : 'ai_assistant';
        const author_name = by === 'person' ? HADI : null;
        conversations.answer(conversationId, { author, author_name, text, at, files: hasPicture ? [picture] : [] });
      }
    }
    return conversationId ?? '';
  };

  store.transaction(() => {
    store.replace('demo_support', 'asked');
    if (isLarge) {
      const lines = Array.from({ length: LONG_TALK / 2 }, (_, index) => {
        const [question, answer] = SMALL_TALK[index % SMALL_TALK.length] as (typeof SMALL_TALK)[number];
        const after = (Math.floor(index / TALKS_A_DAY) * 24 + (index % TALKS_A_DAY) * 3) * 60;
        return [
          { after, text: question },
          { after: after + 9, text: answer, by: 'person' as const },
        ];
      });
      const begun = new Date(now.getTime() - (LONG_TALK / 2 / TALKS_A_DAY + 2) * DAY_MS).setUTCHours(6, 10);
      conversations.markSeen(play(lines.flat(), begun));
    }
    conversations.setStatus(play(ANSWERED, now.getTime() - 9 * DAY_MS), 'resolved');
    play(PRINTER, now.getTime() - HOUR_MS);
  });
};
