/*
 * Finds the clinic's number in the finished text and splits the text around it.
 */
import { isolateLtr } from '@quorvelane/reminder-messages';
import { ChatText } from './ChatText';
import type { ChatPalette } from './chatThemes';

type Props = { body: string; phoneE164?: string; palette: ChatPalette };

/** The text of the message, with the clinic's number coloured like a link, as phones do. */
export function MessageBody({ body, phoneE164, palette }: Props) {
  // The body holds the number between invisible direction marks, so the search needs them too:
  // "+963933456789" has 13 characters, but 15 are matched and skipped.
  const phone = phoneE164 && isolateLtr(phoneE164);
  // Finds the first occurrence; -1 leaves the body plain.
  const place = phone ? body.indexOf(phone) : -1;
  return (
    <ChatText color={palette.text} className="leading-6">
      {phone && place >= 0 ? (
        <>
          {body.slice(0, place)}
          <ChatText color={palette.link} className="whitespace-nowrap leading-6" testID="message-preview-phone-link">
            {phone}
          </ChatText>
          {body.slice(place + phone.length)}
        </>
      ) : (
        body
      )}
    </ChatText>
  );
}
