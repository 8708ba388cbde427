/**
 * Private keys, passwords, sessions and the system's secrets. No agent may touch these, whatever the person allows.
 * All in lower case with "/" between names; the home lists are relative to the home folder.
 */

/** Blocked in the home folder on every system. */
const HOME_SECRETS = [
  '.ssh',
  '.aws',
  '.gnupg',
  '.config/gcloud',
  '.kube',
  '.docker/config.json',
  '.netrc',
  '.npmrc',
  '.pypirc',
  '.pgpass',
  '.git-credentials',
  '.config/git/credentials',
  '.config/gh',
  '.config/op',
  '.config/bitwarden cli',
  '.codex',
  '.appstoreconnect',
];

export const HOME_BLOCKED = [
  ...HOME_SECRETS,
  'library/keychains',
  'library/cookies',
  'library/safari',
  'library/containers/com.apple.safari',
  'library/application support/com.apple.tcc',
  'library/application support/google/chrome',
  'library/application support/google/chrome beta',
  'library/application support/google/chrome canary',
  'library/application support/chromium',
  'library/application support/firefox',
  'library/application support/arc',
  'library/application support/bravesoftware',
  'library/application support/microsoft edge',
  'library/application support/vivaldi',
  'library/application support/com.operasoftware.opera',
  'library/application support/zavi bolm',
  'library/application support/1password',
  'library/application support/bitwarden',
];

export const HOME_BLOCKED_RE = [
  /^\.claude[^/]*(\/|$)/,
  /^library\/group containers\/[^/]*\.com\.(1password|agilebits)[^/]*(\/|$)/,
  /^library\/containers\/com\.(1password|agilebits)[^/]*(\/|$)/,
  /^library\/containers\/com\.bitwarden[^/]*(\/|$)/,
];

/** Absolute paths, for macOS. "/etc" and "/private/etc" are the same folder; "/.vol" offers all files by number. */
export const ABS_BLOCKED = [
  '/.vol',
  '/private/etc/sudoers',
  '/private/etc/sudoers.d',
  '/private/etc/master.passwd',
  '/private/var/db/sudo',
  '/library/keychains',
  '/etc/sudoers',
  '/etc/sudoers.d',
  '/etc/master.passwd',
];

/** Names of files and folders that are blocked anywhere, on every system. */
export const NAME_BLOCKED_RE = [
  /^\.env/,
  /\.(pem|p8|p12|pfx|key)$/,
  /^id_(rsa|dsa|ecdsa|ed25519)(_sk)?$/,
  /^ssh_host_.*_key$/,
  // The file in which Zavi Bolm saves a person's recovery codes.
  /^zavi-bolm-recovery-codes/,
];

export const WIN_HOME_BLOCKED = [
  ...HOME_SECRETS,
  '.azure',
  '_netrc',
  'appdata/roaming/microsoft/credentials',
  'appdata/local/microsoft/credentials',
  'appdata/roaming/microsoft/protect',
  'appdata/roaming/microsoft/crypto',
  'appdata/roaming/microsoft/systemcertificates',
  'appdata/roaming/microsoft/vault',
  'appdata/local/microsoft/vault',
  'appdata/roaming/microsoft/windows/cookies',
  'appdata/local/microsoft/windows/inetcookies',
  'appdata/roaming/gnupg',
  'appdata/roaming/gcloud',
  'appdata/roaming/github cli',
  'appdata/roaming/postgresql/pgpass.conf',
  'appdata/roaming/docker/config.json',
  'appdata/local/google/chrome',
  'appdata/local/google/chrome beta',
  'appdata/local/google/chrome sxs',
  'appdata/local/chromium',
  'appdata/local/microsoft/edge',
  'appdata/local/microsoft/edge beta',
  'appdata/local/microsoft/edge dev',
  'appdata/local/bravesoftware',
  'appdata/local/vivaldi',
  'appdata/roaming/opera software',
  'appdata/roaming/mozilla/firefox',
  'appdata/local/mozilla/firefox',
  'appdata/local/packages/microsoft.microsoftedge_8wekyb3d8bbwe',
  'appdata/local/the browser company',
  'appdata/roaming/1password',
  'appdata/local/1password',
  'appdata/roaming/bitwarden',
  'appdata/roaming/keepass',
  'appdata/roaming/keepassxc',
  'appdata/roaming/zavi bolm',
  'appdata/local/zavi-bolm-updater',
];

export const WIN_HOME_BLOCKED_RE = [
  /^\.claude[^/]*(\/|$)/,
  /^ntuser\.(dat|ini|pol)/,
  /^appdata\/local\/packages\/[^/]*(1password|bitwarden|keepass)[^/]*(\/|$)/,
];

/** Absolute paths, for Windows. "c:/windows" and "c:/programdata" stand for these folders, wherever they are. */
export const WIN_ABS_BLOCKED = [
  'c:/windows/system32/config',
  'c:/windows/system32/microsoft/protect',
  'c:/windows/repair',
  'c:/programdata/microsoft/crypto',
  'c:/programdata/microsoft/vault',
];

/** A command is refused if one of these patterns matches anywhere in it. */
export const COMMAND_RE = [
  /(^|[\s/'"=:])\.ssh(\/|\b)/i,
  /(^|[\s/'"=:])\.aws\//i,
  /(^|[\s/'"=:])\.gnupg\b/i,
  /\.git-credentials\b/i,
  /(^|[\s/'"=:])\.netrc\b/i,
  /keychains?\b/i,
  /\bsecurity\s+(find-(generic|internet|certificate)-password|find-identity|dump-keychain|export|unlock-keychain)\b/i,
  /library\/cookies\b/i,
  /application\\? support\/zavi\\? bolm/i,
  /master\.passwd\b/i,
  /\bsudoers\b/i,
  /com\.apple\.tcc\b|\btcc\.db\b/i,
];

export const COMMAND_RE_WIN = [
  /(^|[\s/\\'"=:])\.ssh([/\\]|\b)/i,
  /(^|[\s/\\'"=:])\.aws[/\\]/i,
  /(^|[\s/\\'"=:])\.azure([/\\]|\b)/i,
  /(^|[\s/\\'"=:])\.gnupg\b/i,
  /\.git-credentials\b/i,
  /(^|[\s/\\'"=:])[._]netrc\b/i,
  /\bcmdkey\b/i,
  /\bvaultcmd\b/i,
  /get-storedcredential|credentialmanager|passwordvault|\bcredread\b/i,
  /protecteddata|\bdpapi\b/i,
  /microsoft[/\\]+(credentials|protect|vault|crypto|systemcertificates)\b/i,
  /\bntuser\.(dat|pol)\b/i,
  /\breg(\.exe)?\s+(save|export)\s+(hklm|hkey_local_machine)[/\\]+(sam|security|system)\b/i,
  /system32[/\\]+config[/\\]+(sam|security|system)\b/i,
  /[/\\]user data[/\\]/i,
  /appdata[/\\]+roaming[/\\]+zavi bolm/i,
  /mozilla[/\\]+firefox[/\\]+profiles/i,
];
