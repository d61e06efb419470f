import { useState } from 'react';
import type { WeekViewProps } from '#/components/calendar/weekView.types';

type Request = WeekViewProps['scrollToTimeRequest'];

type Options = {
  /** Of what is to be brought into sight. */
  asked: Request;
  isOpen: boolean;
  /** When the shown days begin; null until it is known. */
  firstTime: readonly [number, number] | null;
};

/** The hour to scroll to: whatever was asked for, and the first of an open day for who comes from a closed one. */
export const useScrollRequest = ({ asked, isOpen, firstTime }: Options): Request => {
  const [last, setLast] = useState({ asked, isOpen, request: asked });
  const isAsked = asked !== last.asked;
  if (firstTime && (isAsked || isOpen !== last.isOpen)) {
    const [hours, minutes] = firstTime;
    const opened = isOpen && !last.isOpen ? { hours, minutes, isBeginning: true } : last.request;
    setLast({ asked, isOpen, request: isAsked ? asked : opened });
  }
  return last.request;
};
