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
 * A page that leaves out buttons and menu entries for which the member lacks the right, and says so once, by
 * `RefusedOnceNotice`. On all other pages they are shown, and each explains its refusal.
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

/** Ends the effect of `RefusedOnce`, for layers above such a page and for buttons that should explain their refusal. */
export const RefusedEachTime = ({ children }: { children: ReactNode }) => (
  <PageContext value={null}>{children}</PageContext>
);

/** Whether the page leaves out a control that `lacksRight`. If it does, its notice is shown. */
export const useIsLeftOut = (lacksRight: boolean) => {
  const addLeftOut = useContext(PageContext)?.addLeftOut;
  const isLeftOut = lacksRight && addLeftOut !== undefined;
  // A layout effect, so that the notice is there at the first paint and moves nothing.
  useLayoutEffect(() => (isLeftOut ? addLeftOut() : undefined), [isLeftOut, addLeftOut]);
  return isLeftOut;
};

export const RefusedOnceNotice = () =>
  useContext(PageContext)?.isAnyLeftOut && (
    <RightsNote text="تظهر هنا الإجراءات التي تشملها صلاحياتك، ويمكن للمالك منح غيرها." testID="refused-once" />
  );
