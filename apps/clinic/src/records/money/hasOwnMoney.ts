const ROLES = ['owner', 'admin', 'doctor'];

/** Whether somebody with these roles has treatments, and so money, of their own. */
export const hasOwnMoney = (roles: readonly string[]) => roles.some((role) => ROLES.includes(role));
