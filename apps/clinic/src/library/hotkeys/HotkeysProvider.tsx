import { type ReactNode, useMemo } from 'react';
import { userSetting$ } from '../storage/userSetting';
import type { AppHotkeys, CustomHotkeys } from './appHotkeys';
import { type DefaultHotkeysOptions, HotkeysContext } from './hotkeysContext';

const customHotkeys$ = userSetting$<CustomHotkeys>('customHotkeys', {});
const NONE: DefaultHotkeysOptions = {};

type Props = {
  defaultOptions?: DefaultHotkeysOptions;
  /** The hotkeys that components below bind by their names. Their users may choose other keys for them. */
  appHotkeys?: AppHotkeys;
  children: ReactNode;
};

/** Hotkeys work without it, too: it is for options that many share, and for hotkeys with names. */
export const HotkeysProvider = ({ defaultOptions = NONE, appHotkeys, children }: Props) => {
  const context = useMemo(
    () => ({ defaultOptions, appHotkeysStore: appHotkeys && { appHotkeys, customHotkeys$ } }),
    [defaultOptions, appHotkeys],
  );
  return <HotkeysContext value={context}>{children}</HotkeysContext>;
};
