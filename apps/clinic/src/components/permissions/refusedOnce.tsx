import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { RightsNote } from './RightsNote';

type Page = { isAnyLeftOut: boolean; addLeftOut: () => () => void };

const PageContext = createContext<Page | null>(null);

/**
 * A page on which nothing stands only to refuse: buttons and entries of menus for which the member lacks the right are
 * left out, and `RefusedOnceNotice` says so. Everywhere else each of them explains itself.
 */
export function RefusedOnce({ children }: { children: ReactNode }) {
  const count = useRef(0);
  const [isAnyLeftOut, setIsAnyLeftOut] = useState(false);
  const addLeftOut = useCallback(() => {
    count.current += 1;
    setIsAnyLeftOut(true);
    return () => {
      count.current -= 1;
      setIsAnyLeftOut(count.current > 0);
    };
  }, []);
  const page = useMemo(() => ({ isAnyLeftOut, addLeftOut }), [isAnyLeftOut, addLeftOut]);
  return <PageContext value={page}>{children}</PageContext>;
}

/** For what opens above such a page, and for buttons with a reason of their own. */
export const RefusedEachTime = ({ children }: { children: ReactNode }) => (
  <PageContext value={null}>{children}</PageContext>
);

/** Whether the page leaves out what the member has no right to; it then says that it does. */
export const useIsLeftOut = (lacksRight: boolean) => {
  const addLeftOut = useContext(PageContext)?.addLeftOut;
  const isLeftOut = lacksRight && addLeftOut !== undefined;
  // Before anything is painted: the notice moves nothing.
  useLayoutEffect(() => (isLeftOut ? addLeftOut() : undefined), [isLeftOut, addLeftOut]);
  return isLeftOut;
};

export const RefusedOnceNotice = () =>
  useContext(PageContext)?.isAnyLeftOut && (
    <RightsNote text="تظهر هنا الإجراءات التي تشملها صلاحياتك، ويمكن للمالك منح غيرها." testID="refused-once" />
  );
