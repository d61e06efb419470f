import { useLayoutEffect, useState } from 'react';
import type { ScrollView } from 'react-native';
import type { MovingNumber } from '../moving/movingNumber.web';
import { followScrolling } from '../scrolling/followScrolling';
import { restingOffset } from './collapse';

type Header = { headerOffset: MovingNumber; collapsibleHeight: MovingNumber };

const createDrive = ({ headerOffset, collapsibleHeight }: Header) => {
  let list: HTMLElement | undefined;
  let stop: (() => void) | undefined;
  let isShown = false;
  const glideToList = () => {
    if (isShown) headerOffset.glideTo(list?.scrollTop ?? 0);
  };
  return {
    listProps: {
      refScrollView: (scroller: ScrollView | null) => {
        stop?.();
        const element: HTMLElement | undefined = scroller?.getScrollableNode();
        list = element;
        stop =
          element &&
          followScrolling(element, {
            onScroll: () => {
              if (isShown) headerOffset.set(element.scrollTop);
            },
            onRest: () => {
              const top = restingOffset(element.scrollTop, collapsibleHeight.get());
              if (top !== element.scrollTop) element.scrollTo({ top, behavior: 'smooth' });
            },
          });
        glideToList();
      },
    },
    show: () => {
      isShown = true;
      glideToList();
      return () => {
        isShown = false;
      };
    },
  };
};

/** Lets the list of the shown tab move the header. */
export const useListDrive = (isShown: boolean, header: Header) => {
  const [drive] = useState(() => createDrive(header));
  useLayoutEffect(() => (isShown ? drive.show() : undefined), [isShown, drive]);
  return drive.listProps;
};
