/*
 * Plays written conversations between the demo owner and the support into the helpdesk, with times
 * counted back from now. A picture for one of the answers is drawn as SVG and turned into a PNG
 * first, since that is asynchronous and the transaction is not. Then a flag and all conversations
 * are written together, so a failure leaves neither and the next start tries again.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { conversationsOf, readFile } from '../helpdesk/conversations.ts';
import type { Services } from '../services.ts';
import { ANSWERED, PRINTER, SMALL_TALK } from './content/supportTalks.ts';
import { DEMO_CLINIC } from './demoClinics.ts';
import { demoEmails } from './team.ts';

/** A window for printing, with the list of printers marked, as SVG. */
const drawPrintWindow = (): string => {
  // A rounded bar that stands for a line of text.
  const line = (x: number, y: number, width: number, colour = '#eceae4') =>
    `<rect x="${x}" y="${y}" width="${width}" height="14" rx="7" fill="${colour}"/>`;
  // Bars start at 70, 100 or 130 and get shorter by the same amount, so all of them end at 400.
  const rows = Array.from({ length: 7 }, (_, row) => line(70 + (row % 3) * 30, 150 + row * 42, 330 - (row % 3) * 30));
  const choices = [0, 1, 2].map((row) => line(640, 250 + row * 60, 90) + line(520, 250 + row * 60, 60, '#cfd8da'));
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 560">
    <rect width="800" height="560" fill="#c9d3d4"/>
    <rect x="30" y="30" width="740" height="500" rx="22" fill="#ffffff"/>
    <path d="M30 96V52a22 22 0 0 1 22-22h696a22 22 0 0 1 22 22v44z" fill="#1e474d"/>
    ${line(610, 56, 130, '#45a9b8')}
    <rect x="50" y="116" width="400" height="394" rx="8" fill="#ffffff" stroke="#dcd9d1" stroke-width="3"/>
    ${rows.join('')}
    <rect x="492" y="126" width="256" height="64" rx="12" fill="#ffffff" stroke="#2f7680" stroke-width="4"/>
    ${line(600, 151, 124, '#2f7680')}
    <path d="M516 151l14 14 14-14" fill="none" stroke="#2f7680" stroke-width="5"/>
    <rect x="480" y="114" width="280" height="88" rx="20" fill="none" stroke="#c2410c" stroke-width="7"/>
    ${choices.join('')}
    <rect x="610" y="452" width="130" height="48" rx="10" fill="#2f7680"/>
  </svg>`;
};

/**
 * Counts messages, so the long conversation has 1000 questions and 1000 answers.
 */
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
  // Returns before the image library is loaded, so later starts don't pay for it.
  if (!userId || store.remember('demo_support', () => 'none') === 'asked') return;
  const { default: sharp } = await import('sharp');
  const drawing = await sharp(Buffer.from(drawPrintWindow())).png({ palette: true }).toBuffer();
  const picture = await readFile(new File([new Uint8Array(drawing)], 'نافذة الطباعة.png', { type: 'image/png' }));

  const conversations = conversationsOf(store);
  const user = { userId, organizationId: DEMO_CLINIC, client: { version: '0.1.0' } };

  // Writes one conversation and returns its id, or an empty string when there are no lines. The
  // field after counts minutes from begun, which is in milliseconds. Answers after the last
  // question stay unread; a caller who wants them read has to mark them.
  const play = (lines: typeof PRINTER, begun: number): string => {
    let conversationId: string | undefined;
    for (const { after, by, text, hasPicture } of lines) {
      const at = new Date(begun + after * MINUTE_MS);
      // A line without by is the user's. The first line is asked in any case, because an answer
      // needs a conversation to belong to.
      if (!by || !conversationId) {
        // Whoever writes has read the answers before.
        if (conversationId) conversations.markSeen(conversationId);
        // Without an id this opens a conversation, and the returned id keeps the following lines
        // in it.
        conversationId = conversations.ask(user, text, { conversationId, at }).conversation_id;
      } else {
        const author = by === 'person' ? 'agent' : 'ai_assistant';
        // Only a person has a name to show; the assistant's stays null.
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
        // Three questions a day, three hours apart: index 4 is the second one of the second day,
        // 24 + 3 hours or 1620 minutes after the start.
        const after = (Math.floor(index / TALKS_A_DAY) * 24 + (index % TALKS_A_DAY) * 3) * 60;
        return [
          { after, text: question },
          { after: after + 9, text: answer, by: 'person' as const },
        ];
      });
      // Starts early enough for 1000 questions at three a day, with two days to spare, so the last
      // answer still lies in the past. Set to 06:10 UTC, the questions of a day come at 06:10,
      // 09:10 and 12:10.
      const begun = new Date(now.getTime() - (LONG_TALK / 2 / TALKS_A_DAY + 2) * DAY_MS).setUTCHours(6, 10);
      // Without this the last answer of the long conversation would show as unread.
      conversations.markSeen(play(lines.flat(), begun));
    }
    conversations.setStatus(play(ANSWERED, now.getTime() - 9 * DAY_MS), 'resolved');
    // Not marked as seen, so its closing answer waits for the owner.
    play(PRINTER, now.getTime() - HOUR_MS);
  });
};
