/*
 * Lets a browser's list move the shared header offset, with plain closures instead of React state,
 * so scrolling by itself renders nothing here. `refScrollView` attaches the listeners to each new
 * element, `onReady` allows gliding, and `show` marks the tab as current until its cleanup runs.
 * Both the list's own scrolling and `scrollFromAround` use the same resting positions.
 */
import { type RefObject, useLayoutEffect, useState } from 'react';
import type { ScrollView, View } from 'react-native';
import type { MovingNumber } from '../moving/movingNumber.web';
import { followScrolling } from '../scrolling/followScrolling';
import { scrollFromAround } from '../scrolling/scrollFromAround';
import { LISTLESS_AFTER_MS, restingOffset } from './collapse';

type Header = { headerOffset: MovingNumber; collapsibleHeight: MovingNumber };

const createDrive = ({ headerOffset, collapsibleHeight }: Header, page: RefObject<View | null>) => {
  let list: HTMLElement | undefined;
  let stops: (() => void)[] = [];
  let isShown = false;
  let isReady = false;
  const restAt = (top: number) => restingOffset(top, collapsibleHeight.get());
  const follow = (element: HTMLElement) => [
    followScrolling(element, {
      onScroll: () => {
        // Lists of tabs that are not current keep their listeners, but must not move the header
        // that all tabs share.
        if (isShown) headerOffset.set(element.scrollTop);
      },
      onRest: () => {
        const top = restAt(element.scrollTop);
        // The comparison skips a scroll to the place where the list already rests.
        if (top !== element.scrollTop) element.scrollTo({ top, behavior: 'smooth' });
      },
    }),
    scrollFromAround({ area: page.current as unknown as HTMLElement, list: element, restAt }),
  ];
  const glideToList = () => {
    if (isShown) headerOffset.glideTo(list?.scrollTop ?? 0);
  };
  return {
    listProps: {
      refScrollView: (scroller: ScrollView | null) => {
        // A null ref also passes through here, so an unmounted list loses its listeners and `list`
        // becomes undefined.
        for (const stop of stops) stop();
        isReady = false;
        list = scroller?.getScrollableNode();
        stops = list ? follow(list) : [];
      },
      onReady: () => {
        isReady = true;
        glideToList();
      },
    },
    show: () => {
      isShown = true;
      if (isReady) glideToList();
      const timer = setTimeout(() => {
        // Without a list the fallback of 0 applies, which shows the header again.
        if (!list) glideToList();
      }, LISTLESS_AFTER_MS);
      return () => {
        isShown = false;
        clearTimeout(timer);
      };
    },
  };
};

/** Lets the current tab's list move the header. */
export const useListDrive = (isShown: boolean, header: Header, page: RefObject<View | null>) => {
  // Created once per mount: the header and page of the first render stay in use, so callers must
  // pass stable ones.
  const [drive] = useState(() => createDrive(header, page));
  useLayoutEffect(() => (isShown ? drive.show() : undefined), [isShown, drive]);
  return drive.listProps;
};
