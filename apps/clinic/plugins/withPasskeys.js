/**
 * Passkeys belong to a domain. iPhones let the application use them only if it names that domain, and the domain's
 * server names the application; Android asks the server alone.
 */
module.exports = (config) => {
  const domain = process.env.PASSKEY_DOMAIN;
  if (domain) config.ios.associatedDomains = [`webcredentials:${domain}`];
  return config;
};
