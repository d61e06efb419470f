import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { COPY } from './copy';

/** Says who made a change of which no sentence can be made. */
export const LegacyActorByline = ({ actorName }: { actorName: string }) => (
  <Text className="text-sm text-typography-500">
    {`${COPY.legacyBy} `}
    <SensitiveText className="text-sm text-typography-500">{actorName}</SensitiveText>
  </Text>
);
