/*
 * Shows one file in the side panel, with its content, its facts and the actions for it. The panel
 * is given only a key and looks the file up in the cache, then drops it if the store lists it as
 * gone. Without a file it shows an empty state; otherwise the content is chosen by source, loaded
 * text and type. The menu and the delete dialog share one `actions` object, so a removal begun in
 * the menu can be confirmed in the dialog.
 */
import { Button } from 'bolm-ui/button';
import { Menu } from 'bolm-ui/menu';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { PreviewCard } from '@/previews/preview-card';
import { withoutGoneFiles } from '@/store/conversations/files';
import { closeAreaPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { FactList } from '@/ui/area/area-lines';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { AreaEmptyState } from '@/ui/area/area-states';
import { formatDayTime } from '@/ui/dates';
import { PlaceLink } from '@/ui/place-link';
import { fileKindLine, isPreviewableImage, jumpTarget } from './file-facts';
import { FileBox } from './file-icon';
import { FileMarkdown, useMarkdownText } from './file-markdown';
import { FileMenu, hasFileMenu } from './file-menu';
import { OriginAvatar, useFileOrigin, whereText, whoText } from './file-origin';
import { FilePicture } from './file-picture';
import { FilesDeleteDialog } from './files-delete-dialog';
import { cachedFile } from './shown-files';
import { useFileActions } from './use-file-actions';
import './texts';
import './files.css';

const close = () => closeAreaPanel('files');

function FileFacts({ file }: { file: FileItem }) {
  const origin = useFileOrigin()(file);
  const target = jumpTarget(file);
  const where = whereText(origin);
  // Without a message to jump to, the place is plain text instead of a link.
  const place = target ? <PlaceLink {...target}>{where}</PlaceLink> : where;
  const from = (
    <span className="file-author">
      <OriginAvatar origin={origin} size={16} /> {whoText(origin)}
    </span>
  );
  // A path equal to the name would say nothing new, so this is false then and the row is left out.
  const path = file.source_path !== file.name && file.source_path;
  return (
    <FactList
      rows={[
        [translate('arf.fact.kind'), fileKindLine(file)],
        [translate('arf.fact.from'), from],
        ...(where ? [[translate('arf.fact.place'), place] as const] : []),
        [translate('arf.fact.shared'), formatDayTime(file.created_at)],
        ...(path ? [[translate('arf.fact.path'), <code key="path">{path}</code>] as const] : []),
      ]}
    />
  );
}

/** Shows a file in the side panel. */
export function FilePreviewPanel({ id: key }: { id: string }) {
  // Subscribing to this renders the panel again when a file is deleted, so an open panel changes
  // to the empty state.
  const gone = useStore((state) => state.goneFiles);
  const known = cachedFile(key);
  const [file] = known ? withoutGoneFiles([known], gone) : [];
  // The hooks must run before the early return below, because React needs the same hooks on every
  // render. That is why a missing file becomes an empty object here.
  const markdown = useMarkdownText(file ?? {});
  const actions = useFileActions();
  const label = translate('arf.preview');
  if (!file) {
    return (
      <AreaDetailPanel label={label} crumb={label} onClose={close}>
        <AreaEmptyState
          catSize={64}
          title={translate('empty.files.gone.title')}
          text={translate('empty.files.gone.text')}
        />
      </AreaDetailPanel>
    );
  }

  // Undefined without a URL, which removes the download button in the header, in the foot and in
  // the Markdown dialog alike.
  const save = file.url ? () => actions.save(file) : undefined;
  const canGo = jumpTarget(file) !== null;
  // The order matters. A preview shows its card, then loaded Markdown comes before pictures. While
  // the text is loading, or if the file isn't Markdown that could be loaded, `markdown` is null,
  // and a file that isn't a previewable image shows its box.
  const picture = () => {
    if (file.source === 'preview' && file.preview) return <PreviewCard preview={file.preview} />;
    if (markdown) return <FileMarkdown name={file.name} content={markdown} onSave={save} />;
    return isPreviewableImage(file) ? <FilePicture file={file} /> : <FileBox file={file} size={28} />;
  };
  // The foot appears if the file can be saved or has a message to go to. A successful deletion
  // closes the panel through `onDeleted`.
  return (
    <AreaDetailPanel
      label={label}
      crumb={label}
      onClose={close}
      actions={
        <>
          {save && <AreaIconButton icon="download" label={translate('files.download')} onClick={save} />}
          {hasFileMenu(file, actions) && (
            <Menu align="end" trigger={<AreaIconButton icon="more" label={translate('ar.more')} />}>
              <FileMenu file={file} actions={actions} />
            </Menu>
          )}
        </>
      }
      foot={
        (save || canGo) && (
          <div className="file-foot">
            {save && (
              <Button variant="ghost" icon="download" onClick={save}>
                {translate('files.download')}
              </Button>
            )}
            {canGo && (
              <Button variant="primary" onClick={() => actions.go(file)}>
                {translate('files.goTo')}
              </Button>
            )}
          </div>
        )
      }
    >
      {picture()}
      <h2 className="file-title">{file.name}</h2>
      <FileFacts file={file} />
      <FilesDeleteDialog actions={actions} onDeleted={close} />
    </AreaDetailPanel>
  );
}
