/*
 * Turns `refusalTextsFor` and `permissionHelpFor` into the copy object that refused controls read
 * from context, bound to the current locale and alert. The surface and trigger arguments are
 * ignored here, so a reason gets the same words from a button as from a route.
 */
import { type ReactNode, useMemo } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useLocale } from '#/library/locale/LocaleProvider';
import { ProtectedUiCopyProvider as CopyProvider, type ProtectedUiCopy } from '../protectedUiCopy';
import { permissionHelpFor, refusalTextsFor } from './refusalTexts';

/** Provides the application's own texts of refusals. */
export function ProtectedUiCopyProvider({ children }: { children: ReactNode }) {
  const { locale } = useLocale();
  const alert = useAlert();
  // Memoized because a new object would re-render the readers of the context.
  const copy = useMemo<ProtectedUiCopy>(
    () => ({
      alert: (reasons) => {
        const { title, body } = refusalTextsFor(reasons, locale);
        alert(title, body, [{ text: 'حسناً' }]);
      },
      tooltip: (reasons) => refusalTextsFor(reasons, locale).tooltip,
      nonIdealState: (reasons) => {
        const { title, body } = refusalTextsFor(reasons, locale);
        return { title, subtitle: body };
      },
      permissionHelp: (reasons) => permissionHelpFor(reasons, locale),
    }),
    [locale, alert],
  );
  return <CopyProvider copy={copy}>{children}</CopyProvider>;
}
