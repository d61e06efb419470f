/*
 * Passes its props on to the search field, using the placeholder as the label and limiting the
 * width to 300 px outside mobile layouts.
 */
import type { ComponentProps } from 'react';
import { mergeClasses } from '../utils/mergeClasses';
import { SearchField } from './SearchField';
import { useIsMobile } from './viewport';

type Props = Omit<ComponentProps<typeof SearchField>, 'label' | 'isDisabled'> & { placeholder: string };

/** A `SearchField` above a list, which stays narrow in wide windows. */
export function ListSearchInput({ placeholder, className, ...props }: Props) {
  // On mobile the condition below yields `false`, so no maximum width is set.
  const isMobile = useIsMobile();
  return (
    <SearchField {...props} label={placeholder} className={mergeClasses(!isMobile && 'max-w-[300px]', className)} />
  );
}
