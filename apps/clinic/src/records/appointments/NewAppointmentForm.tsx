/*
 * Loads the appointment form lazily and mounts it either on demand or ahead of time. The caller's
 * `layer` holds the open state; the remaining props go to the form unchanged.
 */
import { type ComponentProps, Suspense } from 'react';
import type { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useCan } from '#/library/permissions/useCan';
import { ADD_APPOINTMENTS } from './appointmentAbilities';
import type { AppointmentRecordFormLayer as Layer } from './form/AppointmentRecordFormLayer';

/**
 * `lazyPart` is given a module with a default export, so the named one is wrapped. The type import
 * above is erased and doesn't pull the form in early.
 */
const AppointmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('./form/AppointmentRecordFormLayer')).AppointmentRecordFormLayer,
}));

type Props = Pick<ComponentProps<typeof Layer>, 'initialValues' | 'readOnlyFields'> & {
  layer: ReturnType<typeof useLazyLayer>;
};

/**
 * The form that the button `NEW_APPOINTMENT` opens. It is mounted, closed, once the page is idle, so that it opens at
 * once.
 */
export function NewAppointmentForm({ layer: { isOpen, close, isWanted }, ...form }: Props) {
  // The permission governs only mounting ahead of time. Once `isWanted` is true, the form mounts
  // without waiting for the page to rest or asking for this ability.
  const { ok: canAdd } = useCan(ADD_APPOINTMENTS);
  const isAtRest = useIsAtRest();
  return (
    <Suspense fallback={null}>
      {(isWanted || (isAtRest && canAdd)) && (
        <AppointmentRecordFormLayer {...form} isConfirmed isOpen={isOpen} onClose={close} />
      )}
    </Suspense>
  );
}
