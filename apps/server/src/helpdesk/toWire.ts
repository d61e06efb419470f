/*
 * Turns stored conversations, messages and files into the snake_case objects that the support
 * widget receives. `previewOf` also serves the operator's list.
 */
import type { AttachedFile, Conversation, Message } from './conversations.ts';
import { fileAddress, thumbnailAddress } from './fileRoutes.ts';
import { toHtml } from './toHtml.ts';

/** Previews of messages that are only a file. */
const FILE_KINDS = { image: 'Image', video: 'Video', audio: 'Audio' } as const;

/**
 * The text wins if there is any. Otherwise the first file decides: "image/png" gives "Image",
 * while "text/csv" or no file at all gives "File".
 */
export const previewOf = ({ text, files }: Pick<Message, 'text' | 'files'>): string =>
  text || (FILE_KINDS[files[0]?.content_type.split('/')[0] as keyof typeof FILE_KINDS] ?? 'File');

const attachmentToWire = (file: AttachedFile) => ({
  name: file.name,
  content_type: file.content_type,
  size: file.size,
  url: fileAddress(file),
  thumbnail_url: file.has_thumbnail ? thumbnailAddress(file) : null,
});

/**
 * A contact's text goes out as typed and is labelled `text`; answers become HTML. `text_content`
 * holds the plain text in both cases.
 */
export const messageToWire = ({ id, conversation_id, author, author_name, text, created_at, files }: Message) => ({
  uuid: id,
  conversation_uuid: conversation_id,
  created_at,
  content: author === 'contact' ? text : toHtml(text),
  text_content: text,
  content_type: author === 'contact' ? 'text' : 'html',
  author: { type: author, first_name: author_name, last_name: null },
  attachments: files.map(attachmentToWire),
});

/**
 * Without a last message, `last_message` is undefined and JSON leaves the key out.
 */
export const conversationToWire = (
  { id, status, created_at, unread }: Conversation,
  lastMessage: Message | undefined,
) => ({
  uuid: id,
  status,
  created_at,
  last_message: lastMessage && { content: previewOf(lastMessage), created_at: lastMessage.created_at },
  unread_message_count: unread,
});
