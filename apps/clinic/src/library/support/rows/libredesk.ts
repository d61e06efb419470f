/*
 * Turns the helpdesk's data into the chat's rows in two stages. The object schemas first check the
 * shape and fill in defaults, then a transform maps the result to `SupportMessage` or
 * `SupportTicket`. `libredeskWireMessageSchema` stops after the first stage, for callers such as
 * `isFromTeam` that need the message as sent; `libredeskMessageSchema` adds `toMessageRow`.
 * Statuses, author types and file previews go through lookup tables with a fallback for unknown
 * values.
 */
import { z } from 'zod';
import { parseUrl } from '#/utils/parseUrl';
import { htmlToMarkdown } from './htmlToMarkdown';
import type { SupportAttachment, SupportMessage, SupportTicket } from './supportRows';

/*
 * Parses the helpdesk's answers and events. A damaged field gets a default; only rows without an id or a time are
 * refused.
 */

const optionalText = z.string().nullish();

/**
 * Each field has its own default, so a damaged size costs only the size. A file without a usable
 * `url` passes here and is dropped by `toAttachments`.
 */
const attachmentSchema = z.object({
  name: z.string().catch(''),
  content_type: z.string().catch('application/octet-stream'),
  size: z.number().catch(0),
  url: z.string().catch(''),
  thumbnail_url: optionalText.catch(null),
});

const authorSchema = z.object({
  first_name: optionalText.catch(null),
  last_name: optionalText.catch(null),
  type: z.string().catch(''),
});

/**
 * The texts may be missing or null but have no `catch`, so a number there refuses the message. An
 * author or a list of attachments that can't be read becomes null instead.
 */
export const libredeskWireMessageSchema = z.object({
  uuid: z.string().min(1),
  conversation_uuid: z.string().min(1),
  created_at: z.string(),
  content: optionalText,
  text_content: optionalText,
  content_type: z.string().catch('text'),
  author: authorSchema.nullish().catch(null),
  attachments: z.array(attachmentSchema).nullish().catch(null),
});
export type LibredeskMessage = z.infer<typeof libredeskWireMessageSchema>;

/**
 * A map and not a plain object, in which a type such as `constructor` would find an inherited
 * member.
 */
const AUTHOR_TYPES = new Map<string, SupportMessage['author_type']>([
  ['contact', 'customer'],
  ['visitor', 'customer'],
  ['ai_assistant', 'AI'],
]);
const authorTypeOf = ({ author }: LibredeskMessage) => AUTHOR_TYPES.get(author?.type ?? '') ?? 'support';

/**
 * Answers of the AI count as the team's, and so do messages without an author.
 */
export const isFromTeam = (message: LibredeskMessage): boolean => authorTypeOf(message) !== 'customer';

/**
 * `||` and not `??`, because HTML such as `<p></p>` yields an empty string, for which the plain
 * text must step in.
 */
const contentOf = ({ content, content_type, text_content }: LibredeskMessage) =>
  (content_type === 'html' ? htmlToMarkdown(content ?? '') : content) || text_content || '';

/**
 * Only a base for relative addresses; no request goes to it, as `pathOf` drops the host.
 */
const ANY_HOST = 'http://helpdesk.invalid';

const pathOf = (url: string | null | undefined): string | null => {
  const parsed = url && parseUrl(url, ANY_HOST);
  if (!parsed) return null;
  const path = `${parsed.pathname}${parsed.search}`;
  return path.startsWith('/') && path !== '/' ? path : null;
};

const toAttachments = ({ attachments }: LibredeskMessage): SupportAttachment[] =>
  (attachments ?? []).flatMap(({ name, content_type, size, url, thumbnail_url }) => {
    const path = pathOf(url);
    return path ? [{ name, content_type, size, path, thumbnail_path: pathOf(thumbnail_url) }] : [];
  });

export const toMessageRow = (message: LibredeskMessage): SupportMessage => {
  const { author } = message;
  // Missing parts are filtered out before joining, so a last name alone has no space before it.
  const name = [author?.first_name, author?.last_name].filter(Boolean).join(' ').trim();
  return {
    id: message.uuid,
    ticket_id: message.conversation_uuid,
    content: contentOf(message),
    author_type: authorTypeOf(message),
    author_name: (isFromTeam(message) && name) || null,
    attachments: toAttachments(message),
    created_at: message.created_at,
  };
};

export const libredeskMessageSchema = libredeskWireMessageSchema.transform(toMessageRow);

const STATUSES = new Map<string, SupportTicket['status']>([
  ['resolved', 'resolved'],
  ['closed', 'resolved'],
  ['snoozed', 'snoozed'],
]);

/**
 * Ignores case, so `Closed` is found. A missing or unknown status, such as `pending`, counts as
 * open, which keeps the conversation from looking finished.
 */
export const toTicketStatus = (status: string | null | undefined): SupportTicket['status'] =>
  STATUSES.get(status?.toLowerCase() ?? '') ?? 'open';

/** The helpdesk's previews of messages that are only a file, in Arabic. */
const FILE_PREVIEWS = new Map([
  ['Image', 'صورة'],
  ['Video', 'فيديو'],
  ['Audio', 'تسجيل صوتي'],
  ['File', 'ملف'],
]);

/**
 * Unlike the last message, the unread count has no `catch`: it may be missing and is then 0, but
 * the text `3` refuses the conversation.
 */
export const libredeskConversationSchema = z
  .object({
    uuid: z.string().min(1),
    status: optionalText,
    created_at: z.string(),
    last_message: z.object({ content: optionalText, created_at: optionalText }).nullish().catch(null),
    unread_message_count: z.number().nullish(),
  })
  .transform(({ uuid, status, created_at, last_message, unread_message_count }): SupportTicket => {
    // An empty preview becomes null, so that the row has a single value for no text.
    const preview = last_message?.content || null;
    return {
      id: uuid,
      status: toTicketStatus(status),
      last_message: preview && (FILE_PREVIEWS.get(preview) ?? preview),
      last_message_at: last_message?.created_at || null,
      created_at,
      unread_count: unread_message_count ?? 0,
    };
  });
