package app.velacor;

import android.app.DownloadManager;
import android.content.ActivityNotFoundException;
import android.content.Context;
import android.content.Intent;
import android.content.pm.PackageInfo;
import android.content.pm.PackageManager;
import android.database.Cursor;
import android.net.Uri;
import android.webkit.MimeTypeMap;
import androidx.core.content.FileProvider;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.util.Arrays;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/** Downloads files and hands them to other apps of the phone. `src/shell/phone/files.ts` is its other side. */
@CapacitorPlugin(name = "Files")
public class FilePlugin extends Plugin {

    private final ExecutorService watchers = Executors.newCachedThreadPool();

    /** One folder of the app's own; a newer file replaces an older one of the same name. */
    private File file(PluginCall call) {
        return new File(getContext().getExternalFilesDir(null), new File(call.getString("name", "")).getName());
    }

    /** Lets the phone download, which goes on while the app is in the background, and tells how far it is. */
    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void download(PluginCall call) {
        File file = file(call);
        file.delete();
        DownloadManager phone = (DownloadManager) getContext().getSystemService(Context.DOWNLOAD_SERVICE);
        long id;
        try {
            id = phone.enqueue(
                new DownloadManager.Request(Uri.parse(call.getString("url")))
                    .setTitle(file.getName())
                    .setDestinationInExternalFilesDir(getContext(), null, file.getName())
            );
        } catch (RuntimeException e) {
            call.reject(e.toString());
            return;
        }
        call.setKeepAlive(true);
        watchers.execute(() -> {
            try {
                while (!isOver(phone, id, call)) Thread.sleep(400);
            } catch (InterruptedException | RuntimeException e) {
                call.setKeepAlive(false);
                call.reject(e.toString());
            }
        });
    }

    private static boolean isOver(DownloadManager phone, long id, PluginCall call) {
        try (Cursor now = phone.query(new DownloadManager.Query().setFilterById(id))) {
            // the user can take it out of the phone's list
            int state = now.moveToFirst() ? number(now, DownloadManager.COLUMN_STATUS) : DownloadManager.STATUS_FAILED;
            boolean failed = state == DownloadManager.STATUS_FAILED;
            boolean over = failed || state == DownloadManager.STATUS_SUCCESSFUL;
            call.setKeepAlive(!over);
            if (failed) {
                call.reject("The download has failed");
                return true;
            }
            long total = number(now, DownloadManager.COLUMN_TOTAL_SIZE_BYTES);
            JSObject told = new JSObject();
            told.put("percent", total > 0 ? (100L * number(now, DownloadManager.COLUMN_BYTES_DOWNLOADED_SO_FAR)) / total : 0);
            told.put("over", over);
            call.resolve(told);
            return over;
        }
    }

    private static int number(Cursor row, String column) {
        return row.getInt(row.getColumnIndexOrThrow(column));
    }

    /** Shows a downloaded file in the app that the phone has for it. */
    @PluginMethod
    public void open(PluginCall call) {
        String extension = MimeTypeMap.getFileExtensionFromUrl(Uri.fromFile(file(call)).toString());
        view(call, MimeTypeMap.getSingleton().getMimeTypeFromExtension(extension.toLowerCase()));
    }

    /** Hands a downloaded build of this app to the phone's installer, if the same people have signed it. */
    @PluginMethod
    public void install(PluginCall call) {
        if (isOurs(file(call))) {
            view(call, "application/vnd.android.package-archive");
        } else {
            file(call).delete();
            call.reject("This is no build of this app");
        }
    }

    private void view(PluginCall call, String type) {
        String owner = getContext().getPackageName() + ".fileprovider";
        Intent intent = new Intent(Intent.ACTION_VIEW)
            .setDataAndType(FileProvider.getUriForFile(getContext(), owner, file(call)), type)
            .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION);
        try {
            getActivity().startActivity(intent);
            call.resolve();
        } catch (ActivityNotFoundException e) {
            call.reject("No app shows this");
        }
    }

    @SuppressWarnings("deprecation") // what has replaced it is missing on older phones
    private boolean isOurs(File file) {
        PackageManager phone = getContext().getPackageManager();
        PackageInfo theirs = phone.getPackageArchiveInfo(file.getPath(), PackageManager.GET_SIGNATURES);
        if (theirs == null || theirs.signatures == null) return false;
        try {
            PackageInfo own = phone.getPackageInfo(getContext().getPackageName(), PackageManager.GET_SIGNATURES);
            return own.packageName.equals(theirs.packageName) && Arrays.equals(own.signatures, theirs.signatures);
        } catch (PackageManager.NameNotFoundException e) {
            return false;
        }
    }

    @Override
    protected void handleOnDestroy() {
        watchers.shutdownNow();
    }
}
