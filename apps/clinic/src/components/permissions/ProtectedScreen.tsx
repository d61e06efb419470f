/*
 * Shows its children only if at least one of the given abilities is allowed, otherwise the
 * fallback or a centred explanation of the reasons.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useCanAny } from '#/library/permissions/useCan';
import { RefusalState } from './RefusalState';

type Props = {
  /** Of several abilities, one is enough. */
  ability: Ability | readonly Ability[];
  /** Shown in place of the explanation; null shows nothing. */
  fallback?: ReactNode;
  children: ReactNode;
};

export function ProtectedScreen({ ability, fallback, children }: Props) {
  // A single ability has the key `on` and an array doesn't, which tells the two apart.
  const { ok, reasons } = useCanAny('on' in ability ? [ability] : ability);
  if (ok) return children;
  if (fallback !== undefined) return fallback;
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      <RefusalState reasons={reasons} surface="route" />
    </View>
  );
}
