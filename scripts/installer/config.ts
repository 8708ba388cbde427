import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Configuration } from 'electron-builder';
import { APP_ID } from '../../src/shared/app-id';
import { requireSafeFeed } from '../../src/shared/update-feed';

interface InstallerSettings {
  platform: NodeJS.Platform;
  /** The repository's folder, with the compiled code, resources and native programs. */
  root: string;
  /** Where installed applications look for updates. */
  updateUrl: string;
  /** Set to build the package for the Windows Store, which distributes updates itself. */
  store?: { identity: string; publisher: string };
}

const SCHEME = 'zavi-bolm';
/** The reasons that macOS shows when it asks for a permission. The German ones are in `de.lproj`. */
const USAGE = {
  NSMicrophoneUsageDescription: 'So that you can talk to your agents and dictate messages.',
  NSAppleEventsUsageDescription: 'So that your agents can operate other apps when you allow it.',
  NSDownloadsFolderUsageDescription: 'So that files from your agents arrive in your Downloads folder.',
  NSLocalNetworkUsageDescription: 'So that your agents can use MCP servers in your network.',
};

/** Returns the programs in `native/bin` that `npm run build:helpers` builds for a system. */
export function nativePrograms(platform: NodeJS.Platform, root: string): string[] {
  if (platform === 'win32') return ['win/os-helper.exe'];
  if (platform !== 'darwin') return [];
  return readdirSync(join(root, 'native/mac'), { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name);
}

/** Returns the contents of the installer for one system, and how the application is registered there. */
export function installerConfig({ platform, root, updateUrl, store }: InstallerSettings): Configuration {
  requireSafeFeed(updateUrl);
  const programs = nativePrograms(platform, root);
  const missing = programs.filter((name) => !existsSync(join(root, 'native/bin', name)));
  if (missing.length > 0) {
    throw new Error(
      `Agents can't use this computer without ${missing.join(', ')}: run \`npm run build:helpers\` first.`,
    );
  }
  return {
    appId: APP_ID,
    productName: 'Zavi Bolm',
    directories: { output: 'dist', buildResources: 'resources' },
    // The pages are bundled into `out`. Only the production dependencies are loaded separately at run time.
    files: [
      'out/{main,bridges,renderer}/**',
      'resources/*.png',
      'resources/seasonal/*.png',
      'package.json',
      '!**/*.map',
    ],
    extraResources: [
      { from: 'resources/bolm-pling.wav', to: 'bolm-pling.wav' },
      ...programs.map((name) => ({ from: `native/bin/${name}`, to: `native/${name.replace('win/', '')}` })),
    ],
    extraMetadata: { desktopName: `${SCHEME}.desktop` },
    electronLanguages: ['de', 'en', 'en-US'],
    npmRebuild: false,
    protocols: [{ name: 'Zavi Bolm', schemes: [SCHEME] }],
    publish: { provider: 'generic', url: updateUrl },
    electronFuses: {
      runAsNode: false,
      // Some cookies give access to agents' web previews.
      enableCookieEncryption: true,
      enableNodeOptionsEnvironmentVariable: false,
      enableNodeCliInspectArguments: false,
      enableEmbeddedAsarIntegrityValidation: true,
      onlyLoadAppFromAsar: true,
      // The application loads its own pages as files.
      grantFileProtocolExtraPrivileges: true,
      // Setting fuses breaks the signature of Electron's program, and Apple silicon starts no program without one.
      resetAdHocDarwinSignature: true,
    },
    mac: {
      target: [
        { target: 'dmg', arch: ['arm64', 'x64'] },
        { target: 'zip', arch: ['arm64', 'x64'] },
      ],
      category: 'public.app-category.productivity',
      icon: 'resources/icon.png',
      hardenedRuntime: true,
      gatekeeperAssess: false,
      entitlements: 'scripts/installer/entitlements.plist',
      entitlementsInherit: 'scripts/installer/entitlements.plist',
      binaries: programs.map((name) => `Contents/Resources/native/${name}`),
      extendInfo: { ...USAGE, CFBundleLocalizations: ['de', 'en'] },
      extraResources: [{ from: 'scripts/installer/de.lproj', to: 'de.lproj' }],
    },
    win: {
      target: store ? ['appx'] : ['nsis'],
      icon: 'resources/icon.png',
      verifyUpdateCodeSignature: true,
    },
    nsis: { oneClick: true, perMachine: false, deleteAppDataOnUninstall: false },
    ...(store && {
      appx: {
        applicationId: 'ZaviBolm',
        displayName: 'Zavi Bolm',
        identityName: store.identity,
        publisher: store.publisher,
        languages: ['de-DE', 'en-US'],
      },
    }),
    linux: {
      target: ['AppImage', 'deb'],
      executableName: SCHEME,
      syncDesktopName: true,
      icon: 'resources/icon.png',
      category: 'Office',
      synopsis: 'Work with your AI agents',
    },
  };
}
