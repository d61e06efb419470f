import { useState } from 'react';
import type { WeekViewProps } from '#/components/calendar/weekView.types';

type Request = WeekViewProps['scrollToTimeRequest'];

type Options = {
  /** The time of an item to scroll to. */
  asked: Request;
  isOpen: boolean;
  /** The time at which the shown days begin; null until it is known. */
  firstTime: readonly [number, number] | null;
};

/** The time to scroll to: the requested one, or the beginning of an open day after a closed one. */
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
