import { Text } from '#/components/Text';
import { formatBytes } from '#/library/files/formatBytes';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  bytes: number;
  className?: string;
  unitClassName?: string;
  /** Puts the unit below the number, for narrow places. */
  isStacked?: boolean;
};

/** A size in bytes as a number and a less prominent unit. */
export function StorageSize({ bytes, className, unitClassName, isStacked = false }: Props) {
  const { locale } = useLocale();
  const [digits, unit] = formatBytes(bytes, locale).split(/\s/);
  return (
    <Text className={mergeClasses('shrink-0', isStacked && 'text-center')}>
      <Text className={mergeClasses('font-num', className)}>{digits}</Text>
      {isStacked ? '\n' : ' '}
      <Text className={mergeClasses('text-typography-500', unitClassName)}>{unit}</Text>
    </Text>
  );
}
