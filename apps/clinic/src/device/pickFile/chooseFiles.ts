type Options = { allowsSeveral?: boolean; fromCamera?: boolean };

/** The browser's own dialog. Browsers open it only right after a press. */
export const chooseFiles = async (
  accepted: readonly string[],
  { allowsSeveral = false, fromCamera = false }: Options = {},
): Promise<File[]> => {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: accepted.join(),
    multiple: allowsSeveral,
    hidden: true,
  });
  if (fromCamera) input.setAttribute('capture', 'environment');
  // Some browsers forget an input that is not in the page, and what was chosen with it.
  document.body.append(input);
  try {
    await new Promise<void>((resolve) => {
      input.addEventListener('change', () => resolve());
      input.addEventListener('cancel', () => resolve());
      input.click();
    });
    return [...(input.files ?? [])];
  } finally {
    input.remove();
  }
};
