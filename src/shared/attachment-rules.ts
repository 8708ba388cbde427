/** Rules for attachments, shared so that the page and the application process decide alike. */

const PREVIEW_CACHE_TTL_MS = 24 * 60 * 60 * 1000;
export const PREVIEW_MAX_BYTES = 100 * 1024 * 1024;
export const PREVIEW_MAX_TEXT_BYTES = 512 * 1024;

const words = (text: string): ReadonlySet<string> => new Set(text.trim().split(/\s+/));

// File types that an operating system would run, install or follow as a shortcut.
const EXECUTABLE_EXTENSIONS = words(`
  app command tool terminal pkg mpkg dmg workflow action scpt scptd applescript osax prefpane kext plugin
  bundle dylib webloc inetloc fileloc jnlp mobileconfig shortcut
  sh bash zsh csh ksh fish py pyc rb pl php js mjs cjs jar ps1 psm1 vbs vbe wsf wsh hta
  exe com bat cmd msi msix appx scr pif cpl lnk url reg dll sys
  run bin out elf so appimage deb rpm desktop snap flatpak`);
const EXECUTABLE_TYPES = words(`
  application/x-executable application/x-mach-binary application/x-msdownload
  application/x-msdos-program application/x-ms-installer application/x-msi
  application/vnd.microsoft.portable-executable application/x-sh application/x-shellscript
  application/x-csh application/x-apple-diskimage application/vnd.apple.installer+xml
  application/java-archive application/x-java-jnlp-file application/javascript text/javascript
  application/x-python-code text/x-python text/x-shellscript application/x-debian-package
  application/x-rpm application/x-appimage`);
// SVG is missing on purpose: the service delivers it as a download.
const IMAGE_EXTENSIONS = words('png jpg jpeg gif webp avif bmp');
const IMAGE_TYPES = words('image/png image/jpeg image/gif image/webp image/avif image/bmp');
const TEXT_EXTENSIONS = words('txt text md markdown csv tsv log json');
const TEXT_TYPES = words(
  'text/plain text/csv text/markdown text/x-markdown text/tab-separated-values application/json',
);
const MARKDOWN_EXTENSIONS = words('md markdown mdown mkd');
const MARKDOWN_TYPES = words('text/markdown text/x-markdown');

type PreviewKind = 'markdown' | 'quicklook' | 'image' | 'pdf' | 'text' | 'download';

type MimeType = string | null | undefined;

const lastComponent = (name: string) => name.split(/[/\\]/).at(-1) ?? '';
const cleanType = (mime: MimeType) => (mime ?? '').split(';', 1)[0]!.trim().toLowerCase();

export function fileExtension(name: string): string {
  const file = lastComponent(name);
  const dot = file.lastIndexOf('.');
  return dot > 0 ? file.slice(dot + 1).toLowerCase() : '';
}

const isExecutableFile = (name: string, mime?: MimeType): boolean =>
  EXECUTABLE_EXTENSIONS.has(fileExtension(name)) || EXECUTABLE_TYPES.has(cleanType(mime));

const isMarkdownFile = (name: string, mime?: MimeType): boolean =>
  MARKDOWN_EXTENSIONS.has(fileExtension(name)) || MARKDOWN_TYPES.has(cleanType(mime));

const MAX_NAME = 120;
// File systems allow 255 bytes. The rest is reserved for additions, such as a number or a temporary suffix.
const MAX_NAME_BYTES = 220;
// Direction marks can make "gpj.exe" read as "exe.jpg".
// biome-ignore lint/suspicious/noControlCharactersInRegex: the pattern removes control characters
const INVISIBLE = /[\u0000-\u001f\u007f\p{Bidi_Control}]/gu;
/** Removes invisible characters from a file's name, because they could disguise its type. */
export const shownFileName = (name: string): string => name.replace(INVISIBLE, '');
const isBlank = (sign = '') => /^[.\s]$/.test(sign);
/** Removes dots and blanks at the end. A regular expression would take quadratic time for thousands of dots. */
function withoutBlankEnd(name: string): string {
  let end = name.length;
  while (isBlank(name[end - 1])) end--;
  return name.slice(0, end);
}
const HALF_SIGN = /[\ud800-\udbff]$/;
const WINDOWS_DEVICE = /^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i;

/** Returns a name that every file system accepts: no path, no hidden file, no Windows device. */
export function safeFileName(name: unknown, fallback = 'file'): string {
  let clean = withoutBlankEnd(
    lastComponent(name == null ? '' : String(name))
      .replace(INVISIBLE, '')
      .replace(/[:*?"<>|]/g, '_')
      .replace(/\s+/g, ' ')
      .replace(/^[.\s]+/, ''),
  );
  if (!clean) return fallback;
  if (!fits(clean)) {
    const extension = fileExtension(clean);
    const suffix = extension && extension.length <= 10 ? `.${extension}` : '';
    const kept = Array.from(clean.slice(0, MAX_NAME - suffix.length).replace(HALF_SIGN, ''));
    while (!fits(kept.join('') + suffix)) kept.pop();
    clean = withoutBlankEnd(kept.join('')) + suffix;
  }
  return WINDOWS_DEVICE.test(clean) ? `_${clean}` : clean;
}

const fits = (name: string) =>
  name.length <= MAX_NAME && new TextEncoder().encode(name).length <= MAX_NAME_BYTES;

export const safeAttachmentId = (id: unknown): string | null =>
  typeof id === 'string' && /^[A-Za-z0-9_-]{1,80}$/.test(id) ? id : null;

export function cacheRelPath(id: unknown, name: unknown): string | null {
  const safe = safeAttachmentId(id);
  return safe && `${safe}/${safeFileName(name)}`;
}

/** Returns the attachment's id if the address is the content of one on the service's own API, else null. */
export function attachmentIdFromUrl(address: string, apiBase: string): string | null {
  const base = apiBase.replace(/\/+$/, '');
  if (!base || !address.startsWith(`${base}/`)) return null;
  if (!URL.canParse(address) || !URL.canParse(base)) return null;
  const url = new URL(address);
  const api = new URL(base);
  if (url.origin !== api.origin || url.username || url.password) return null;
  const root = api.pathname.replace(/\/+$/, '');
  if (!url.pathname.startsWith(`${root}/`)) return null;
  const match = /^\/bolm\/attachments\/([^/]+)\/content$/.exec(url.pathname.slice(root.length));
  // Not decoded: valid ids never need escaping.
  return safeAttachmentId(match?.[1]);
}

export function cacheFresh(modified: number, now: number, lifetime = PREVIEW_CACHE_TTL_MS): boolean {
  const age = now - modified;
  return Number.isFinite(modified) && age >= 0 && age < lifetime;
}

/** Returns how an attachment is opened. `platform` is the system's identifier, or `web` outside the application. */
export function previewKind(file: { name: string; mime?: MimeType }, platform: string): PreviewKind {
  const extension = fileExtension(file.name);
  const type = cleanType(file.mime);
  const desktop = platform === 'darwin' || platform === 'win32' || platform === 'linux';
  const executable = isExecutableFile(file.name, file.mime);
  if (desktop && !executable && isMarkdownFile(file.name, file.mime)) return 'markdown';
  // Quick Look shows files and never runs them, so it may open executables too.
  if (platform === 'darwin') return 'quicklook';
  if (!desktop || executable) return 'download';
  if (IMAGE_TYPES.has(type) || IMAGE_EXTENSIONS.has(extension)) return 'image';
  if (type === 'application/pdf' || extension === 'pdf') return 'pdf';
  if (TEXT_TYPES.has(type) || TEXT_EXTENSIONS.has(extension)) return 'text';
  return 'download';
}
