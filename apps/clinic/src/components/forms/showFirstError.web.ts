import { isMouseDrivenUi$ } from '#/library/theme/scaling';

/** Scrolls to the first invalid field of the uppermost form, once that is marked. */
export const showFirstError = () =>
  requestAnimationFrame(() => {
    const form = [...document.querySelectorAll('[role="dialog"]')].at(-1) ?? document;
    const field = form.querySelector<HTMLElement>('[aria-invalid="true"]');
    field?.scrollIntoView({ block: 'center' });
    // In a group of choices, the one that Tab leads to takes the focus.
    const target = field && field.tabIndex < 0 ? field.querySelector<HTMLElement>('[tabindex="0"]') : field;
    // On touch screens, the focus would open a keyboard over half of the form.
    if (isMouseDrivenUi$.get()) target?.focus({ preventScroll: true });
  });
