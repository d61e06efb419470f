/** Why nothing was deleted: some of what should go belongs to treatments of others. */
export const documentDeleteRefusedMessage = (refused: number, requested: number) =>
  requested === 1
    ? 'لا يمكنك حذف هذا الملف، لأنه مرتبط بمعالجة لا تملك صلاحية حذف ملفاتها.'
    : `لا يمكنك حذف ${refused} من الملفات المحددة، لأنها مرتبطة بمعالجات لا تملك صلاحية حذف ملفاتها، لذا لم يُحذف أي ملف.`;
