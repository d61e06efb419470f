/*
 * Draws a stored message from its row: the author's type picks the side and the colours, the
 * content goes through `SupportMarkdown`, and attachments follow below it. `authorOf` also serves
 * the thread's announcement to screen readers, so both name an author alike.
 */
import { memo } from 'react';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { SupportMessage } from '#/library/support/rows/supportRows';
import { Bubble } from './Bubble';
import { SupportMarkdown } from './markdown/SupportMarkdown';
import { SupportAttachments } from './SupportAttachments';

/**
 * An empty name counts as missing: '' with the type 'AI' gives the assistant's label, and '' with
 * another type gives the team's.
 */
export const authorOf = ({ author_name, author_type }: SupportMessage) =>
  author_name || (author_type === 'AI' ? 'مساعد الدعم' : 'فريق الدعم');

/** Formats a time that the helpdesk sent; empty if it isn't valid. */
const formatMoment = (formatter: Intl.DateTimeFormat, moment: string): string => {
  const time = Date.parse(moment);
  // `format` throws a RangeError on NaN, so one unreadable time would otherwise stop the thread
  // from being drawn.
  return Number.isNaN(time) ? '' : formatter.format(time);
};

/** A message of either side that the helpdesk has stored. */
export const MessageBubble = memo(function MessageBubble({ message }: { message: SupportMessage }) {
  const { hourMinuteFormatter } = useLocale();
  const { author_type, content, attachments = [], created_at } = message;
  const isMine = author_type === 'customer';
  return (
    <Bubble
      isMine={isMine}
      className={isMine ? 'bg-primary-500' : 'bg-background-100'}
      before={<Text className="text-typography-500 text-xs">{authorOf(message)}</Text>}
      after={
        <Text className="font-num text-typography-500 text-xs">{formatMoment(hourMinuteFormatter, created_at)}</Text>
      }
    >
      {content !== '' && <SupportMarkdown markdown={content} variant={isMine ? 'mine' : 'theirs'} />}
      {attachments.length > 0 && <SupportAttachments attachments={attachments} isMine={isMine} />}
    </Bubble>
  );
});
