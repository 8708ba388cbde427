const ACCOUNT = 'https://start.1password.com';

/** 1Password on the web. The account's pages lead through its sign-in to the person's own address. */
export const ONE_PASSWORD_PAGES = {
  download: 'https://1password.com/downloads/',
  serviceAccount: `${ACCOUNT}/developer-tools/infrastructure-secrets/serviceaccount/`,
  vaults: `${ACCOUNT}/vaults`,
};
