import { z } from 'zod';

/*
 * The chat's own rows. `libredesk.ts` makes them from the helpdesk's answers.
 */

export const ticketStatusSchema = z.enum(['open', 'snoozed', 'resolved']).catch('open');
export const messageAuthorTypeSchema = z.enum(['customer', 'support', 'AI']).catch('support');

/** One conversation. */
export const supportTicketSchema = z.object({
  id: z.string(),
  status: ticketStatusSchema,
  last_message: z.string().nullish(),
  last_message_at: z.string().nullish(),
  created_at: z.string(),
  unread_count: z.number().catch(0),
});
export type SupportTicket = z.infer<typeof supportTicketSchema>;

export const supportAttachmentSchema = z.object({
  name: z.string(),
  content_type: z.string(),
  size: z.number(),
  /** The path on the helpdesk's host. Files are loaded from the session's `baseUrl`, whatever host their URL names. */
  path: z.string(),
  thumbnail_path: z.string().nullish(),
});
export type SupportAttachment = z.infer<typeof supportAttachmentSchema>;

export const supportMessageSchema = z.object({
  id: z.string(),
  /** Empty for the first message of a conversation that has not begun yet. */
  ticket_id: z.string(),
  /** Markdown. */
  content: z.string(),
  author_type: messageAuthorTypeSchema,
  author_name: z.string().nullish(),
  attachments: z.array(supportAttachmentSchema).optional(),
  created_at: z.string(),
});
export type SupportMessage = z.infer<typeof supportMessageSchema> & {
  /** Set while the helpdesk has not confirmed the message. */
  local_state?: 'sending' | 'failed';
};

export const isPendingMessage = ({ local_state }: SupportMessage): boolean => local_state !== undefined;

const KINDS_OF_FILES = [
  ['image/', 'صورة'],
  ['video/', 'فيديو'],
  ['audio/', 'تسجيل صوتي'],
] as const;

export const attachmentPreview = (mimeType: string): string =>
  KINDS_OF_FILES.find(([prefix]) => mimeType.startsWith(prefix))?.[1] ?? 'ملف';

/** The message in one line: its text, or the kind of its first file. */
export const messagePreview = ({ content, attachments }: SupportMessage): string => {
  if (content) return content;
  const [first] = attachments ?? [];
  return first ? attachmentPreview(first.content_type) : '';
};
