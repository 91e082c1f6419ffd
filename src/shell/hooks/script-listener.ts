type Listener<Data> = (data: Data) => void;

const guarded = new WeakMap<Listener<never>, Listener<never>>();

/** A listener of an edition's script. One that fails is reported, and whoever has raised the event goes on. The same
 *  listener has always the same answer, by which it can be unbound. */
export function scriptListener<Data>(listener: Listener<Data>): Listener<Data> {
  const known = guarded.get(listener) ?? guard(listener);
  guarded.set(listener, known);
  return known as Listener<Data>;
}

const guard =
  <Data>(listener: Listener<Data>): Listener<Data> =>
  (data) => {
    try {
      listener(data);
    } catch (error) {
      reportError(error);
    }
  };
