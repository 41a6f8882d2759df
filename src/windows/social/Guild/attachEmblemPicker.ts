import { errorText } from '../../../core/errorText';
import { getMessage } from '../../../db/lookups/messages';
import { guild as ownGuild } from '../../../player/company/guild';
import { UIManager } from '../../../ui/window/UIManager';
import type { GuildWindow } from './Guild';
import { isValidEmblemFile, MAX_EMBLEM_BYTES } from './isValidEmblemFile';

async function uploadEmblemFile(guild: GuildWindow, file: File | undefined): Promise<void> {
    if (!file || !ownGuild.isLed) return;
    // One byte more than allowed is read, to recognise a file that is too large.
    const bytes = new Uint8Array(await file.slice(0, MAX_EMBLEM_BYTES + 1).arrayBuffer());
    if (isValidEmblemFile(bytes)) guild.onSendEmblem(bytes);
    else UIManager.showMessageBox(getMessage(3587, 'This file cannot be registered.'), 'ok', undefined, false, guild);
}

/** Lets the master choose an emblem file, or drop one on the window. */
export function attachEmblemPicker(guild: GuildWindow): void {
    const picker = guild.query<HTMLInputElement>('.emblem_file');
    const overlay = guild.query('.emblem_drop');
    const upload = (files: FileList | null | undefined) =>
        uploadEmblemFile(guild, files?.[0]).catch((error) => console.warn(`Emblem file not read: ${errorText(error)}`));
    const acceptsEmblemDrag = ({ dataTransfer }: DragEvent) =>
        Boolean(dataTransfer?.types.includes('Files')) && ownGuild.isLed && guild.activeTab === 'info';

    for (const control of guild.queryAll('.emblem_container, .emblem_edit')) {
        control.addEventListener('click', () => ownGuild.isLed && picker.click());
    }
    picker.addEventListener('change', () => {
        upload(picker.files);
        // The file field is emptied, because it would not report a second choice of the same file.
        picker.value = '';
    });
    for (const type of ['dragenter', 'dragover'] as const) {
        guild.query('#Guild').addEventListener(type, (event) => {
            if (!acceptsEmblemDrag(event)) return;
            event.preventDefault();
            event.stopPropagation();
            overlay.hidden = false;
        });
    }
    overlay.addEventListener('dragleave', () => overlay.toggleAttribute('hidden', true));
    overlay.addEventListener('drop', (event) => {
        event.preventDefault();
        event.stopPropagation();
        overlay.hidden = true;
        upload(event.dataTransfer?.files);
    });
}
