import { permissionOf } from '@quorvelane/domain/permissions';
import Lock from 'lucide-react-native/icons/lock';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useProtectedNonIdealAction } from '#/components/permissions/useProtectedNonIdealAction';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { MissingRight } from './useInsightsRights';

const lock = stateIcon(Lock);

type Props = {
  /** What can't be shown without these rights, as "المبالغ". */
  name: string;
  rights: readonly MissingRight[];
};

/** Replaces figures that would cover only a part of the clinic, since the member can't read the rest. */
export function MissingRights({ name, rights }: Props) {
  const { listFormatterOf } = useLocale();
  const names = listFormatterOf('conjunction').format(rights.map((right) => right.name));
  return (
    <NonIdealState
      variant="compact"
      icon={lock}
      title={`لا يمكن عرض ${name}`}
      subtitle={`تُحسب من كامل بيانات العيادة، وتنقصك صلاحية الاطّلاع على: ${names}.`}
      action={useProtectedNonIdealAction(permissionOf(rights[0]?.right ?? 'insights.view'))}
      testID="insights-missing-rights"
    />
  );
}
