import { useValue } from '@legendapp/state/react';
import { type ReactNode, useEffect, useState } from 'react';
import { isSupportInboxEnabled$, resolveSupportInboxEnabled } from '#/library/flags/featureFlags';
import { useNullableUser } from '#/library/user/userContext';
import type { SupportDb } from './createSupportDb';
import { SupportDbContext } from './SupportDbContext';

type Props = {
  /** The store's module. It is large, so the parent loads it only after the start. */
  store: typeof import('./openSupportDb') | undefined;
  children: ReactNode;
};

/** Opens a store for the signed-in user, and a new one when another tab signs in somebody else. */
export function SupportDbProvider({ store, children }: Props) {
  const { userId } = useNullableUser();
  const isEnabled = resolveSupportInboxEnabled(useValue(isSupportInboxEnabled$));
  const [opened, setOpened] = useState<{ db: SupportDb; userId: string }>();
  useEffect(() => {
    if (!store || !userId) return;
    const { db, close } = store.openSupportDb(userId, isEnabled);
    setOpened({ db, userId });
    return () => {
      close();
      setOpened(undefined);
    };
  }, [store, userId, isEnabled]);
  return <SupportDbContext value={opened && opened.userId === userId ? opened.db : null}>{children}</SupportDbContext>;
}
