import { useEffect, useRef, useState } from 'react';
import { SUPPORT_DRAFTS } from '#/library/storage/userMemory';
import { userSetting$ } from '#/library/storage/userSetting';

/** Drafts by the conversation's id. */
const drafts$ = userSetting$<Record<string, string>>(SUPPORT_DRAFTS, {});

const keep = (ticketId: string, text: string) => {
  const { [ticketId]: known = '', ...others } = drafts$.peek();
  if (text !== known) drafts$.set(text ? { ...others, [ticketId]: text } : others);
};

/** The draft of a conversation's next message. It is stored, for users who are called away to a patient. */
export const useDraft = (ticketId: string) => {
  const [text, setText] = useState(() => drafts$.peek()[ticketId] ?? '');
  const lastTicketId = useRef(ticketId);
  useEffect(() => {
    // A new conversation gets its id while the user types on: the draft moves there.
    if (lastTicketId.current !== ticketId) keep(lastTicketId.current, '');
    lastTicketId.current = ticketId;
    keep(ticketId, text);
  }, [ticketId, text]);
  return [text, setText] as const;
};
