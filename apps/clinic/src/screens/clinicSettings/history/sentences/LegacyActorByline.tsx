import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { COPY } from './copy';

/** Names the actor of a change that isn't written as a sentence. */
export const LegacyActorByline = ({ actorName }: { actorName: string }) => (
  <Text className="text-sm text-typography-500">
    {`${COPY.legacyBy} `}
    <SensitiveText className="text-sm text-typography-500">{actorName}</SensitiveText>
  </Text>
);
