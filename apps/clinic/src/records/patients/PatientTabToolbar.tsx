import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { SearchField } from '#/components/SearchField';
import { useIsAtLeast } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = { search?: ComponentProps<typeof SearchField>; children?: ReactNode; className?: string };

/** The toolbar above the list of a patient's tab: the search, then the other controls. */
export function PatientTabToolbar({ search, children, className }: Props) {
  const isWide = useIsAtLeast('xl');
  return (
    <View className={mergeClasses('flex-row flex-wrap items-center justify-end gap-2 px-edge py-2', className)}>
      {search && <SearchField className={isWide ? 'w-48 flex-none' : undefined} {...search} />}
      {children}
    </View>
  );
}
