/** Downloads a file, as a click on a link would. */
export function saveBlob(blob: Blob, name: string): void {
  const url = URL.createObjectURL(blob);
  const link = document.createElement('a');
  link.href = url;
  link.download = name;
  link.click();
  // The download reads the URL only after `click` has returned.
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}
