import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { Badge } from './Badge';
import { SearchHighlightedText } from './HighlightedText';
import { ArchiveIcon } from './icons';

type Props = {
  /** For things whose Arabic name is feminine: "محفظة مؤرشفة". */
  isFeminine?: boolean;
  testID?: string;
};

export const ArchivedBadge = ({ isFeminine = false, testID = 'archived-badge' }: Props) => (
  <Badge tone="neutral" icon={ArchiveIcon} className="shrink-0" testID={testID}>
    {isFeminine ? 'مؤرشفة' : 'مؤرشف'}
  </Badge>
);

/** A row's name in a list that also shows archived records: theirs is greyed, with the badge after it. */
export const ArchivableName = ({
  isArchived,
  isFeminine,
  ...name
}: Props & Omit<ComponentProps<typeof SearchHighlightedText>, 'className'> & { isArchived?: boolean }) => (
  <View className="flex-row flex-wrap items-center gap-x-2">
    <SearchHighlightedText {...name} className={isArchived ? 'font-medium text-typography-500' : 'font-medium'} />
    {isArchived && <ArchivedBadge isFeminine={isFeminine} />}
  </View>
);
