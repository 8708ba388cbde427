const ACCOUNT = 'https://start.1password.com';

/** Pages on 1Password's web site. Account pages redirect to the person's own address after the sign-in. */
export const ONE_PASSWORD_PAGES = {
  download: 'https://1password.com/downloads/',
  serviceAccount: `${ACCOUNT}/developer-tools/infrastructure-secrets/serviceaccount/`,
  vaults: `${ACCOUNT}/vaults`,
};
