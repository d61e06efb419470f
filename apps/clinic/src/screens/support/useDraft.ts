import { useEffect, useRef, useState } from 'react';
import { SUPPORT_DRAFTS } from '#/library/storage/userMemory';
import { userSetting$ } from '#/library/storage/userSetting';

/** By conversation. */
const drafts$ = userSetting$<Record<string, string>>(SUPPORT_DRAFTS, {});

const keep = (ticketId: string, text: string) => {
  const { [ticketId]: known = '', ...others } = drafts$.peek();
  if (text !== known) drafts$.set(text ? { ...others, [ticketId]: text } : others);
};

/** What is being written in a conversation. Whoever is called to a patient meanwhile finds it again. */
export const useDraft = (ticketId: string) => {
  const [text, setText] = useState(() => drafts$.peek()[ticketId] ?? '');
  const place = useRef(ticketId);
  useEffect(() => {
    // A new conversation gets its id while somebody writes on.
    if (place.current !== ticketId) keep(place.current, '');
    place.current = ticketId;
    keep(ticketId, text);
  }, [ticketId, text]);
  return [text, setText] as const;
};
