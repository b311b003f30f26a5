package app.velacor;

import android.util.Base64;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URL;
import java.util.Iterator;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/**
 * The phone's own HTTP. The web view's would first ask every cloud whether it allows web pages of this origin.
 * `src/shell/phone/http.ts` is the other side: it sets the time limits and says when a call is stopped.
 */
@CapacitorPlugin(name = "Http")
public class HttpPlugin extends Plugin {

    /** ms without a sign of life, for calls that nobody can stop any more because their page was reloaded */
    private static final int DEAD = 300_000;

    private final ExecutorService lines = Executors.newCachedThreadPool();
    private final Map<String, HttpURLConnection> open = new ConcurrentHashMap<>();

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void send(PluginCall call) {
        String id = call.getString("id");
        HttpURLConnection line;
        try {
            line = (HttpURLConnection) new URL(call.getString("url")).openConnection();
        } catch (IOException | ClassCastException e) {
            call.reject(e.toString());
            return;
        }
        open.put(id, line);
        call.setKeepAlive(true);
        lines.execute(() -> {
            try {
                ask(line, call);
                answer(line, call);
            } catch (IOException | RuntimeException e) {
                line.disconnect(); // one whose answer was read to its end serves the next call
                call.setKeepAlive(false);
                call.reject(e.toString());
            } finally {
                open.remove(id);
            }
        });
    }

    @PluginMethod
    public void stop(PluginCall call) {
        HttpURLConnection line = open.remove(call.getString("id"));
        if (line != null) line.disconnect();
        call.resolve();
    }

    private void ask(HttpURLConnection line, PluginCall call) throws IOException {
        line.setRequestMethod(call.getString("method"));
        line.setConnectTimeout(DEAD);
        line.setReadTimeout(DEAD);
        JSObject headers = call.getObject("headers");
        for (Iterator<String> names = headers.keys(); names.hasNext(); ) {
            String name = names.next();
            line.setRequestProperty(name, headers.getString(name));
        }
        String body = call.getString("body");
        if (body == null) return;
        byte[] bytes = Base64.decode(body, Base64.DEFAULT);
        line.setDoOutput(true);
        // a body of fixed length is never sent a second time by itself: it may command machines
        line.setFixedLengthStreamingMode(bytes.length);
        line.connect();
        if (!open.containsKey(call.getString("id"))) throw new IOException("stopped");
        try (OutputStream out = line.getOutputStream()) {
            out.write(bytes);
        }
    }

    /** Hands a stream of events on as it comes, any other answer whole. */
    private void answer(HttpURLConnection line, PluginCall call) throws IOException {
        int status = line.getResponseCode();
        String type = line.getContentType();
        boolean flows = type != null && type.startsWith("text/event-stream");
        ByteArrayOutputStream bytes = new ByteArrayOutputStream();
        if (flows) tell(call, status, type, bytes);
        try (InputStream in = status < 400 ? line.getInputStream() : line.getErrorStream()) {
            byte[] piece = new byte[16_384];
            for (int length; in != null && (length = in.read(piece)) >= 0; ) {
                bytes.write(piece, 0, length);
                if (flows) tell(call, status, type, bytes);
            }
        }
        call.setKeepAlive(false);
        tell(call, status, type, bytes);
    }

    private static void tell(PluginCall call, int status, String type, ByteArrayOutputStream bytes) {
        JSObject part = new JSObject();
        part.put("status", status);
        part.put("type", type);
        part.put("bytes", Base64.encodeToString(bytes.toByteArray(), Base64.NO_WRAP));
        part.put("over", !call.isKeptAlive());
        bytes.reset();
        call.resolve(part);
    }

    @Override
    protected void handleOnDestroy() {
        lines.shutdownNow();
    }
}
