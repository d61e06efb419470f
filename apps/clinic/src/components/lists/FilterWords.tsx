import ListFilter from 'lucide-react-native/icons/list-filter';
import X from 'lucide-react-native/icons/x';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSystem } from '#/library/data/liveQueries';
import { describeFilters, type FilterDescribers } from '#/library/export/describeFilters';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { createLogger } from '#/library/logging/createLogger';
import { useOrganization } from '#/library/user/organizationContext';
import { Icon } from '../Icon';
import { IconButton } from '../IconButton';
import { SensitiveText } from '../sensitive/SensitiveText';
import { useIsTouch } from '../viewport';

type Props = {
  /** The describers that the list's export uses, too; here their words get the clinic's digits. */
  describers: FilterDescribers;
  /** The filters without the search term, which is visible in its field. */
  filters: object;
  onClear: () => void;
};

const logger = createLogger('FilterWords');

/** Describes the active filters of a list, with a button that clears them. Renders nothing without filters. */
export function FilterWords({ describers, filters, onClear }: Props) {
  const isTouch = useIsTouch();
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { numberFormatter } = useLocale();
  const [words, setWords] = useState<readonly string[]>([]);
  const text = JSON.stringify(filters);
  const describe = useEffectEvent(() => describeFilters({ describers, filters, db, organizationId }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the filters are often new objects that say the same
  useEffect(() => {
    let isCurrent = true;
    describe().then(
      (lines) => isCurrent && setWords(lines),
      (error) => {
        logger.error('Filters could not be named', error);
        // Those of the former filters would be wrong.
        if (isCurrent) setWords([]);
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [text, organizationId]);
  if (words.length === 0) return null;
  return (
    <View testID="filter-words" className="flex-row items-center gap-2 bg-primary-50 ps-edge pe-1">
      <Icon as={ListFilter} className="size-4 text-primary-800" />
      <SensitiveText className="min-w-0 flex-1 py-1 text-primary-800 text-xs">
        {withLocalDigits(words.join(' · '), numberFormatter)}
      </SensitiveText>
      <IconButton
        icon={X}
        label="إزالة التصفية"
        className={isTouch ? undefined : 'h-9'}
        onPress={onClear}
        testID="clear-filter-words"
      />
    </View>
  );
}
