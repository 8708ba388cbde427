/** Lists of apps and programs by name, file or bundle identifier, in lower case. */

export const SECURITY_DIALOG_BUNDLES = [
  'com.apple.securityagent',
  'com.apple.coreautha',
  'com.apple.localauthentication.uiagent',
  'com.apple.usernotificationcenter',
  'com.apple.accessibility.universalaccessauthwarn',
  'com.apple.coreservices.uiagent',
  'com.apple.loginwindow',
  'com.apple.tccd',
];
export const SECURITY_DIALOG_NAMES = [
  'securityagent',
  'coreautha',
  'localauthenticationremoteservice',
  'usernotificationcenter',
  'universalaccessauthwarn',
  'coreservicesuiagent',
  'loginwindow',
  'tccd',
];

export const PROTECTED_APP_BUNDLES = [
  'com.apple.systempreferences',
  'com.apple.settings',
  'com.apple.keychainaccess',
  'com.apple.passwords',
  'com.apple.screensaver.engine',
];
export const PROTECTED_APP_NAMES = [
  'system settings',
  'systemeinstellungen',
  'system preferences',
  'systemeinstellungen…',
  'keychain access',
  'schlüsselbundverwaltung',
  'passwords',
  'passwörter',
  'screensaverengine',
];

/** On-screen keyboards. Their keys type into the app in front, even into a terminal. */
export const SCREEN_KEYBOARD_BUNDLES = [
  'com.apple.assistivecontrol',
  'com.apple.inputmethod.assistivecontrol',
  'com.apple.keyboardviewer',
  'com.apple.inputmethod.keyboardviewer',
  'com.apple.characterpaletteim',
];
export const SCREEN_KEYBOARD_NAMES = [
  'assistive control',
  'assistivecontrol',
  'keyboard viewer',
  'keyboardviewer',
  'tastaturübersicht',
  'accessibility keyboard',
  'bedienungshilfen-tastatur',
  'character viewer',
  'characterpalette',
  'zeichenübersicht',
];

/** Apps that may run typed or pasted text as a command. */
export const TERMINAL_BUNDLES = [
  'com.apple.terminal',
  'com.apple.scripteditor2',
  'com.apple.automator',
  'com.apple.shortcuts',
  'com.googlecode.iterm2',
  'dev.warp.warp-stable',
  'dev.warp.warp',
  'io.alacritty',
  'net.kovidgoyal.kitty',
  'com.github.wez.wezterm',
  'com.mitchellh.ghostty',
  'co.zeit.hyper',
  'org.tabby',
  'com.termius-dmg.mac',
];
export const TERMINAL_NAMES = [
  'terminal',
  'script editor',
  'skripteditor',
  'automator',
  'shortcuts',
  'kurzbefehle',
  'iterm2',
  'iterm',
  'warp',
  'alacritty',
  'kitty',
  'wezterm',
  'ghostty',
  'hyper',
  'tabby',
  'termius',
];

export const PASTE_MODS = ['cmd', 'command', 'meta', '⌘', 'super'];
export const SHIFT = ['shift', '⇧'];
export const MAC_CONTROL = ['ctrl', 'control', 'strg', '⌃'];

/** Windows' programs for sign-in, elevation and the lock screen. */
export const WIN_SECURITY_DIALOG_EXES = [
  'consent.exe',
  'credentialuibroker.exe',
  'logonui.exe',
  'lockapp.exe',
  'windowsdefendersmartscreen.exe',
  'smartscreen.exe',
];

/** How the titles of Windows' warnings about downloaded programs end, in common languages. */
export const WIN_WARNING_TITLES = [
  'sicherheitswarnung',
  'security warning',
  'avertissement de sécurité',
  'advertencia de seguridad',
  'avviso di protezione',
  'beveiligingswaarschuwing',
  'aviso de segurança',
  'ostrzeżenie o zabezpieczeniach',
];

/** Windows' programs for settings, security, elevation, the registry and stored passwords. */
export const WIN_PROTECTED_EXES = [
  'systemsettings.exe',
  'sechealthui.exe',
  'securityhealthhost.exe',
  'securityhealthtray.exe',
  'useraccountcontrolsettings.exe',
  'credwiz.exe',
  'regedit.exe',
  'control.exe',
  'mmc.exe',
  'systempropertiesadvanced.exe',
  'systempropertiesprotection.exe',
];

/** "touch keyboard" is the name that the native helper gives the touch keyboard while it is visible. */
export const WIN_SCREEN_KEYBOARDS = ['osk.exe', 'touch keyboard'];

export const WIN_TERMINAL_EXES = [
  'windowsterminal.exe',
  'wt.exe',
  'openconsole.exe',
  'conhost.exe',
  'cmd.exe',
  'powershell.exe',
  'powershell_ise.exe',
  'pwsh.exe',
  'mintty.exe',
  'wsl.exe',
  'wslhost.exe',
  'bash.exe',
  'ubuntu.exe',
  'alacritty.exe',
  'wezterm-gui.exe',
  'hyper.exe',
  'tabby.exe',
  'warp.exe',
  'termius.exe',
  'putty.exe',
  'kitty.exe',
  'cmder.exe',
  'conemu.exe',
  'conemu64.exe',
];

/** Editors in whose terminals a right click pastes. */
export const WIN_EDITORS = ['code.exe', 'code - insiders.exe', 'vscodium.exe', 'cursor.exe', 'windsurf.exe'];

export const WIN_SEARCH = ['searchhost.exe', 'searchapp.exe', 'searchui.exe'];

/** The search replaces the Start menu as soon as something is typed there. */
export const WIN_START_MENU = ['startmenuexperiencehost.exe', ...WIN_SEARCH];

/** Both Explorer's address bar and the Start menu's search run commands. */
export const WIN_FILE_MANAGERS = ['explorer.exe', ...WIN_SEARCH];

/** Window classes of Explorer's folders, dialogs, desktop and taskbar. Its other windows are menus. */
export const WIN_EXPLORER_CLASSES = [
  'cabinetwclass',
  'explorewclass',
  '#32770',
  'progman',
  'workerw',
  'shell_traywnd',
  'shell_secondarytraywnd',
];

/** Windows of these classes are terminals, whatever program runs in them. */
export const WIN_CONSOLE_CLASSES = ['consolewindowclass', 'cascadia_hosting_window_class'];

/** Windows of terminals that can't be seen but, like menus, have no title. */
export const WIN_HIDDEN_CLASSES = ['pseudoconsolewindow', 'winit thread event target'];

/** The class of the menus of newer Windows apps. Unlike other menus, these have a title. */
export const WIN_MENU_CLASS = 'xaml_windowedpopupclass';

/** The title of Windows' Run dialog in common languages. */
export const WIN_RUN_TITLES = [
  'ausführen',
  'run',
  'exécuter',
  'ejecutar',
  'esegui',
  'uitvoeren',
  'executar',
  'uruchamianie',
];

/** Names of the Ctrl key on Windows. The Command key is one of them, because the native helper sends it as Ctrl. */
export const WIN_PASTE_MODS = ['ctrl', 'control', 'strg', 'cmd', 'command', 'meta', '⌘'];
