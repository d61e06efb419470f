import { Text } from '#/components/Text';

/** The raw value of an environment setting. */
export const EnvValue = ({ value }: { value: unknown }) => (
  <Text numberOfLines={2} ellipsizeMode="middle" className="self-start font-mono text-typography-500 text-xs">
    {value === undefined ? 'غير محدد' : String(value)}
  </Text>
);
