/** Under the first words of a list's row: where it belongs, as `useLocationOfRow` tells it. */
export const RowLocation = ({ name }: { name: string | undefined }) =>
  name && (
    <small className="block">
      <bdi>{name}</bdi>
    </small>
  );
