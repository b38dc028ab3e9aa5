import { mapTuple } from '../../shared/mapTuple';

/** In dots of a receipt printer. */
const BOX = { width: 384, height: 220 };

/** The image within the box, never enlarged, on white: a printer would make what is transparent black. */
export async function downscaleImageToPng(file: Blob): Promise<string> {
  const image = await createImageBitmap(file);
  const scale = Math.min(1, BOX.width / image.width, BOX.height / image.height);
  const [width, height] = mapTuple([image.width, image.height], side =>
    Math.max(1, Math.round(side * scale)),
  );
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('no-canvas');
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, width, height);
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(image, 0, 0, width, height);
  return canvas.toDataURL('image/png');
}
