import { FieldMessage } from '#/components/Field';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';

/** The errors of these fields, without the space that a field keeps free for its own error. */
export const FieldErrors = ({ of: names }: { of: readonly string[] }) => {
  const errors = useFieldErrors();
  return names.map(
    (name) => errors[name] && <FieldMessage key={name} error={errors[name]} className="mt-1 mb-0 min-h-0" />,
  );
};
