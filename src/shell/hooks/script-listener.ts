type Listener<Data> = (data: Data) => void;

/** A listener of an edition's script. One that fails is reported, and whoever has raised the event goes on. */
export const scriptListener =
  <Data>(listener: Listener<Data>): Listener<Data> =>
  (data) => {
    try {
      listener(data);
    } catch (error) {
      reportError(error);
    }
  };
